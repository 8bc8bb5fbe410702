#pragma once
// Window: the part of a dialog where students are picked one by one, from all grades and the adults.
#include <vector>

#include "platform/lists.h"

struct PickedItems {
  ItemId find, students, add, picked, remove;
};

class PickedStudents {
 public:
  PickedStudents(const PickedItems&, std::vector<int>& recordNumbers);
  void Accept(ItemId hit);  // call for every hit in the dialog

 private:
  void add(), remove(), show(int selectedRow);

  PickedItems items_;
  std::vector<int>& recordNumbers_;
  CellList students_;
  RowList<int> picked_;
  bool isTyped_ = false;  // the selected student was typed, but not added yet; OK adds them
};
