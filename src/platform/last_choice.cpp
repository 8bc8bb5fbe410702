#include "platform/last_choice.h"

#include <map>

#include "platform/dialogs.h"

int& LastChoice(int unless, ItemId of) {
  static std::map<std::pair<std::string, ItemId>, int> choices;
  return choices.try_emplace({Win_GetTitle(Dlg_Front()), of}, unless).first->second;
}
