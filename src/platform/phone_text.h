#pragma once
#include <string>
#include <string_view>

// "218-555-0142" for a telephone number of ten digits, whatever stands around its three parts. Anything else stays as
// it is: "555-0142", "555-0142/143" or "218 555 0142 x7" with an extension, "55 1234 5678" from abroad, or
// "000/000-0000", which means that there is none.
std::string Phone_Text(std::string_view);

// Who clicks into "555-0142" and types "555-0199" has "555-0142555-0199", or one within the other.
bool Phone_IsJoined(std::string_view before, std::string_view typed);
