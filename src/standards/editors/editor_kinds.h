#pragma once
// Window: how the seven editors of definitions differ.
#include <string>
#include <vector>

#include "platform/columns.h"
#include "standards/sb_definitions.h"

namespace standards {

struct EditorKind {
  const char* title;
  int sizeSlot;                 // in Preferences.WindowGrowth
  std::vector<SBKind> parents;  // chosen above the list
  std::vector<ListColumn<SBDefinition>> columns;
  const char* noun;          // "this benchmark group definition"
  const char* idNoun;        // "This subject ID has dependent ..."
  const char* taken;         // when the family already has the ID
  bool anyCase = false;      // to its table, IDs that differ only in letter case are the same
  bool onlyResults = false;  // no definition depends on it
  // The dialog for its ID and text. Instances have one of their own.
  int form = 0, longestText = 0;
  const char* captionNoun = "";  // "Add Benchmark Group Definition"
};
const EditorKind& editorKindOf(SBKind);

}  // namespace standards
