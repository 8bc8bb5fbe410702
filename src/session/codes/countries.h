#pragma once
// Where students were born.
#include "session/codes/code_table.h"

extern const CodeTable BirthCountry;  // stored and filed as its two-letter text; the code is only the row's position

std::string CountryNameOfCode(std::string_view letters);  // unknown: the United States
