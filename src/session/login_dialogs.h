#pragma once
// Window: asking for a user's name and for passwords.
#include <optional>
#include <string>
#include <string_view>

std::optional<std::string> PasswordEntryDialog(std::string_view prompt, bool twice = false);  // none: canceled
// True right away if the administrator is logged in. The fifth wrong password in a row ends the program.
bool AskAdministratorPassword();
bool LoginUser();  // false: canceled, or the fifth wrong password
