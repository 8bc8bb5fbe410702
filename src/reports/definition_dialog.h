#pragma once
// Window: adding or changing a definition that has nothing but an ID and a name.
#include <functional>
#include <string>
#include <string_view>

struct DefinitionText {
  std::string title, nameLabel;
  int idLength, nameLength;
  std::function<std::string(std::string_view id)> taken;  // why another ID can't be used; empty: it can
};
// False: nothing new, or no ID. Both texts are then as they were.
bool DefinitionDialog(const DefinitionText&, std::string& id, std::string& name);
