#pragma once
// A font as settings files keep it: its 13 numbers and its face name, separated by commas.
#include "platform/draw.h"

std::string LogFontToText(const LogFont&);
LogFont TextToLogFont(std::string_view);  // what is missing is 0
