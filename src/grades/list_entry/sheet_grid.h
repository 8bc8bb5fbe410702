#pragma once
// Window: the grid of List Entry: the students of a class by name, and a cell for each grade and for the comment. Shift
// selects a block of cells, and Ctrl adds single cells. Typing there gives an Entered, and the keys go to the item that
// then gets the focus.
#include <vector>

#include "grades/list_entry/grade_book.h"
#include "platform/lists.h"

namespace grades {
class SheetGrid {  // cells are numbered as in the ClassSheet, without the names
 public:
  SheetGrid(ItemId, const ClassSheet&);  // no texts yet; the first cell is selected
  SheetGrid(const SheetGrid&) = delete;
  SheetGrid& operator=(const SheetGrid&) = delete;

  void Accept();                   // call for a hit of the item
  void Move(int down, int right);  // like the arrow keys
  void Reveal();                   // scrolls to the selected cell
  void SetText(ListCell, std::string_view);
  void Select(ListCell);                                               // only this cell
  const std::vector<ListCell>& Selected() const { return selected_; }  // in reading order

 private:
  void Draw(const CellDraw&) const;

  ItemId item_;
  int columns_;  // includes the names
  CellList list_;
  ListCell anchor_;  // where a block begins
  std::vector<ListCell> selected_;
};
}  // namespace grades
