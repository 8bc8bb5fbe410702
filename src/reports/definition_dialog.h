#pragma once
// Window: adding or changing a definition that has only an ID, a name and perhaps a number.
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

struct DefinitionText {
  std::string title, nameLabel;  // if nameLabel is empty, the name is a text that may be blank
  int idLength, nameLength;
  std::function<std::string(std::string_view id)> taken;  // why a new ID can't be used; empty: it can
  int form = 301;                                         // or another with the same items
};
// False: nothing new, and all is unchanged. `number`: for a form that has the field 1103; blank is 0.
bool DefinitionDialog(const DefinitionText&, std::string& id, std::string& name, std::int16_t* number = nullptr);
