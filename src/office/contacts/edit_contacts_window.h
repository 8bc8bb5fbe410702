#pragma once
// Window: Edit Contacts, one family contact at a time.
#include <cstdint>
#include <optional>
#include <vector>

// Contacts > Edit Contacts: steps through the family contacts, from the one shown last. Edit Student Data passes one of
// the student's contacts, or 0 for a new one. Returns the contacts that were added, in order.
std::vector<std::uint32_t> EditContactsWindow(std::optional<std::uint32_t> famRefNum);
void EditContactsCommand();
void EditContactsWindow_ResetPosition();  // when the database is closed
