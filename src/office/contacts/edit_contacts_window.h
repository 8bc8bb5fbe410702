#pragma once
// Window: Edit Contacts, one family contact at a time.
#include <cstdint>

// Contacts > Edit Contacts: one family contact after another. Whoever edits a student comes with one of the student's.
void EditContactsWindow(std::uint32_t famRefNum);
void EditContactsCommand();
void EditContactsWindow_ResetPosition();  // when the database is closed
