#pragma once
// Window: Edit Contacts, one family contact at a time.
#include <cstdint>
#include <optional>

// Contacts > Edit Contacts: one family contact after another, from the one shown last on. Whoever edits a student comes
// with one of the student's, or with 0 for a new one. Answers the contact that was added last; 0: none.
std::uint32_t EditContactsWindow(std::optional<std::uint32_t> famRefNum);
void EditContactsCommand();
void EditContactsWindow_ResetPosition();  // when the database is closed
