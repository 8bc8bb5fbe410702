#include "lists/windows/field_tree.h"

#include <algorithm>

FieldTree::FieldTree(ItemId item, const FieldCatalogue& fields, ListHits hits)
    : list_(item, {{.text = [](const Row& row) { return row.label; }}}, hits) {
  std::vector<Row> rows;
  for (const std::string_view category : ListFieldCategories()) {
    rows.push_back({std::string(category)});
    for (const int id : fields.offered)
      if (fields[id].category == category) rows.push_back({fields[id].displayName(), &fields[id]});
    if (!rows.back().field) rows.pop_back();  // it has no fields to show
  }
  List_SetGroups(list_, [rows](int row) { return !rows[static_cast<std::size_t>(row)].field; });
  list_.Show(std::move(rows));
}

void FieldTree::select(int field) {
  const auto& rows = list_.Rows();
  const auto found = std::ranges::find_if(rows, [=](const Row& row) { return row.field && row.field->id == field; });
  List_SelectRow(list_, found == rows.end() ? -1 : static_cast<int>(found - rows.begin()));
}

bool FieldTree::enterCategory() {
  if (!list_.Selected() || !selectedFields().empty()) return false;
  const auto& rows = list_.Rows();
  const auto first = rows.begin() + List_FirstSelected(list_) + 1;
  const auto end = std::ranges::find(first, rows.end(), nullptr, &Row::field);
  const auto own = std::ranges::find(first, end, list_.Selected()->label, &Row::label);
  List_SelectRow(list_, static_cast<int>((own == end ? first : own) - rows.begin()));
  return true;
}

std::vector<const ListField*> FieldTree::selectedFields() const {
  std::vector<const ListField*> fields;
  for (const int row : List_SelectedRows(list_))
    if (const ListField* field = list_.Rows()[static_cast<std::size_t>(row)].field) fields.push_back(field);
  return fields;
}

const ListField* FieldTree::selected() const {
  const Row* row = list_.Selected();
  return row ? row->field : nullptr;
}
