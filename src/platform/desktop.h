#pragma once
// What the user's desktop does for us: its keyring and its browser.
#include <optional>
#include <string>
#include <string_view>

std::optional<std::string> Keyring_Read(std::string_view key);
bool Keyring_Write(std::string_view key, std::string_view secret);  // an empty secret removes it; false: no keyring
bool Url_Open(std::string_view url);                                // http and https only
