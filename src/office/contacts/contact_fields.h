#pragma once
// Window: the fields of Edit Contacts.
#include <string>
#include <vector>

#include "platform/fields.h"
#include "sql/save_lock.h"
#include "sql/tables/Sql_Contacts.h"

std::vector<Field<ContactRecord>> ContactFields();
std::vector<std::string> StudentsOfContactByKind(std::uint32_t famRefNum);  // grouped by kind of link

// Merges what was typed into `stored` with the contact as another user has saved it since. An address is merged as a
// whole, and so is a telephone.
ContactRecord ContactJoined(const ContactRecord& latest, const ContactRecord& stored, ContactRecord now, Overlap&);
