#pragma once
// Window: Edit Contacts, one family contact at a time.
#include <cstdint>

// Contacts > Edit Contacts: one family contact after another. Whoever edits a student comes with one of the student's.
std::uint32_t EditContactsWindow(std::uint32_t famRefNum);  // the contact that was added last; 0: none
void EditContactsCommand();
void EditContactsWindow_ResetPosition();  // when the database is closed
