#pragma once
// Window: the grid of List Entry: the students of a class by name, and a cell for each grade and for the comment.
// Shift selects a block of cells, Ctrl further single ones. What is typed there gives an Entered, and goes to the item
// that then gets the focus.
#include <vector>

#include "grades/list_entry/grade_book.h"
#include "platform/lists.h"

namespace grades {
class SheetGrid {  // its cells are counted as in the ClassSheet, without the names
 public:
  SheetGrid(ItemId, const ClassSheet&);  // without texts, and with the first cell selected
  SheetGrid(const SheetGrid&) = delete;
  SheetGrid& operator=(const SheetGrid&) = delete;

  void Accept();                   // a hit of the item
  void Move(int down, int right);  // as the arrow keys do there
  void Reveal();                   // the selected cell, which may have been scrolled away
  void SetText(ListCell, std::string_view);
  void Select(ListCell);                                               // it alone
  const std::vector<ListCell>& Selected() const { return selected_; }  // in reading order

 private:
  void Draw(const CellDraw&) const;

  ItemId item_;
  int columns_;  // with the names
  CellList list_;
  ListCell anchor_;  // where a block begins
  std::vector<ListCell> selected_;
};
}  // namespace grades
