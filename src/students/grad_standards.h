#pragma once
// Minnesota's results of the tests that count for graduation.
#include <string>

std::string FormatScoreTenths(int tenths, bool always = false);  // "72.5"; above 100 without decimal, unless always
std::string McaLevelToText(int level);                           // "3", "M"; a blank: no such level
