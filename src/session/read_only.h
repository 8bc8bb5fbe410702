#pragma once
// Window: READ-ONLY, which is said nowhere else, and never without the reason.
#include <string>

#include "platform/basics.h"
#include "session/rights.h"

// On a drawn item. No reason: it can be changed. Where there is no room for the name with which the reason begins, that
// is shortened.
void ReadOnly_Show(ItemId mark, std::string why, const std::string& name = {});
std::string ReadOnly_ByRight(Right, const char* data);  // "You may not change student data.", or "" to whom he may
