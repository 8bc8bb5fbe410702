#pragma once
// Window: choosing one family contact or one student from all of them.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/basics.h"
#include "sql/tables/Sql_Contacts.h"

// Starts at the contact with that number or, without one, at the first that fits the name: "Smith, E". False: canceled,
// or the user has been told. True with the number 0: there is nobody to choose.
bool SelectAContactDialog(std::string_view name, std::uint32_t& famRefNum);
bool SelectAStudentDialog(int& recordNumber);

// For windows that step through the contacts: all of them, by name.
using ContactPickerList = std::vector<ContactName>;
std::optional<ContactPickerList> LoadContactPickerList();                     // none: the user has been told
int FindContactPickerRow(const ContactPickerList&, std::uint32_t famRefNum);  // from 0; also 0 when it is not there
std::string ContactNameKey(const ContactName&);                               // "SMITH, ANN": what Find compares
