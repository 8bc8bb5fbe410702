#pragma once
// Where students were born.
#include "session/codes/code_table.h"

extern const CodeTable BirthCountry;  // stored and filed as its text, two letters; the code is only the row's place

std::string CountryNameOfCode(std::string_view letters);  // the United States for an unknown one
