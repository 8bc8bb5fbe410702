#pragma once
#include <string>
#include <string_view>

// Returns "218-555-0142" for a phone number of ten digits, whatever separates its three parts. Anything else stays as
// it is: "555-0142", "555-0142/143" or "218 555 0142 x7" with an extension, "55 1234 5678" from abroad, or
// "000/000-0000", which means that there is none.
std::string Phone_Text(std::string_view);

// True: one number was typed into another. "555-0199" after "555-0142" gives "555-0142555-0199".
bool Phone_IsJoined(std::string_view before, std::string_view typed);
