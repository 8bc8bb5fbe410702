#pragma once
// Window: adding or changing a definition that has nothing but an ID, a name and perhaps a number.
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

struct DefinitionText {
  std::string title, nameLabel;  // without a label of its own it is a text, which may be blank
  int idLength, nameLength;
  std::function<std::string(std::string_view id)> taken;  // why another ID can't be used; empty: it can
  int form = 301;                                         // or another with the same items
};
// False: nothing new. All is then as it was. `number`: in a form that has the field 1103; blank is 0.
bool DefinitionDialog(const DefinitionText&, std::string& id, std::string& name, std::int16_t* number = nullptr);
