#pragma once
// W
// Choosing one family contact, or one student, out of all of them.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sql/tables/Sql_Contacts.h"

// False: cancelled, or the user has been told. `name`: how the contact's name may begin, "Smith, E".
bool SelectAContactDialog(std::string_view name, std::uint32_t& famRefNum);
bool SelectAStudentDialog(int& recordNumber);

// For windows that step through the contacts.
std::optional<std::vector<ContactName>> LoadContactNames();  // in their order; none: the user has been told
std::string ContactNameKey(const ContactName&);              // "SMITH, EVE": what Find compares
