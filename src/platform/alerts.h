#pragma once
// Messages. An alert's text, buttons and the numbers they answer with stand in the alert catalogue.
#include <initializer_list>
#include <string_view>

#include "platform/basics.h"

void Alert_SetParams(std::initializer_list<std::string_view>);  // for the ^0, ^1, ^2 of the next alert
ItemId Alert_Warning(int id);
ItemId Alert_Question(int id);
void WarningBox(std::string_view);  // plain text and OK
void Sound_Beep();
