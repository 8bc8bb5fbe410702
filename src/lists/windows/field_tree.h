#pragma once
// Window: the chooser of list fields: the categories of this state, which open to show the fields that are offered. For
// other trees, also use a RowList with List_SetGroups; for grids with cells to edit, an EditList.
#include <vector>

#include "lists/fields/catalogue.h"
#include "platform/lists.h"

class FieldTree {
 public:
  FieldTree(ItemId, const FieldCatalogue&, ListHits = {});

  void select(int field);  // and opens its category
  bool enterCategory();    // if a category is selected: goes to its field of the same name, or its first one
  void allowMore() { List_AllowMore(list_); }
  std::vector<const ListField*> selectedFields() const;  // from the top
  const ListField* selected() const;                     // null: nothing, or a category

 private:
  struct Row {
    std::string label;
    const ListField* field = nullptr;  // null: a category
  };
  RowList<Row> list_;
};
