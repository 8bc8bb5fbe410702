#pragma once
// Window: a student's results as a list, with headings for their definitions and with column titles.
#include <vector>

#include "platform/lists.h"
#include "standards/sb_results.h"

namespace standards {

class StudentResultList {
 public:
  StudentResultList(ItemId list, ItemId titles, ListHits, const SBDefinitions&);

  void show(std::vector<SBResult>, const SBResult* selected = nullptr);  // sorts them
  const std::vector<SBResult>& results() const { return results_; }
  int selected() const;  // among the results; -1: none
  std::string selectedText() const { return std::string(List_GetCell(list_, {List_FirstSelected(list_), 0})); }
  void deselect() { List_SelectRow(list_, -1); }

 private:
  void drawLine(const CellDraw&) const;
  void drawTitles(const CellDraw&) const;

  const SBDefinitions& definitions_;
  std::vector<SBResult> results_;
  std::vector<SBLine> lines_;
  CellList list_, titles_;
};

}  // namespace standards
