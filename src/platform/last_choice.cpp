#include "platform/last_choice.h"

#include <map>

#include "platform/dialogs.h"

int& LastChoice(int unless) {
  static std::map<std::string, int> choices;
  return choices.try_emplace(Win_GetTitle(Dlg_Front()), unless).first->second;
}
