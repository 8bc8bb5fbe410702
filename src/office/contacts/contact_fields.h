#pragma once
// Window: what stands where in Edit Contacts.
#include <string>
#include <vector>

#include "platform/fields.h"
#include "sql/save_lock.h"
#include "sql/tables/Sql_Contacts.h"

std::vector<Field<ContactRecord>> ContactFields();
std::vector<std::string> StudentsOfContactByKind(std::uint32_t famRefNum);  // under the kinds of their links

// What was typed into `stored`, in the contact as another desk has left it meanwhile. A half of two addresses, or of
// two telephones, is none.
ContactRecord ContactJoined(const ContactRecord& latest, const ContactRecord& stored, ContactRecord now, Overlap&);
