#pragma once
// Window: choosing among the building's 100 reasons for missing a class. Call ReadReasonsAndCutoffs first.
#include <array>
#include <string>

#include "platform/lists.h"

using ReasonFlags = std::array<bool, 100>;

class ReasonList {  // a part of a dialog: the list and its two buttons
 public:
  struct Items {
    ItemId list, selectAll, deselectAll;
  };
  ReasonList(Items, const ReasonFlags& chosen);
  void Accept(ItemId hit);
  ReasonFlags selected() const;

 private:
  Items items_;
  RowList<int> list_;
};

void ValidReasonsDialog(ReasonFlags&);
std::string ReasonsSummary(const ReasonFlags&);  // "All selected", or the name of a single one
