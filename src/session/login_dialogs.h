#pragma once
// W
#include <optional>
#include <string>
#include <string_view>

std::optional<std::string> PasswordEntryDialog(std::string_view prompt, bool twice = false);  // none: cancelled
bool AskAdministratorPassword();  // true at once when the administrator is logged in
bool LoginUser();                 // false: cancelled, or the fifth wrong password
