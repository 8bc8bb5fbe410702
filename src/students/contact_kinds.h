#pragma once
// The contacts and the telephone that most reports and files ask for.
#include "students/records/contacts.h"

constexpr ContactQuery PrimaryForReports{.type = 1, .filter = 1}, PrimaryForMailings{.type = 1, .filter = 2};
constexpr int HomePhone = 10;  // for GetContactPhoneOfKind
