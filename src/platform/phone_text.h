#pragma once
#include <string>
#include <string_view>

// "218-555-0142" for a telephone number of ten digits, however it was typed. Anything else stays as it is: "555-0142",
// "218 555 0142 x7", or "000/000-0000", which means that there is none.
std::string Phone_Text(std::string_view);
