#pragma once
// Window: Edit Contacts, one family contact at a time.
#include <cstdint>
#include <optional>
#include <vector>

// Contacts > Edit Contacts: one family contact after another, from the one shown last on. Whoever edits a student comes
// with one of the student's, or with 0 for a new one. Answers the contacts that were added, in their order.
std::vector<std::uint32_t> EditContactsWindow(std::optional<std::uint32_t> famRefNum);
void EditContactsCommand();
void EditContactsWindow_ResetPosition();  // when the database is closed
