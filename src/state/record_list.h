#pragma once
// Window: a student's few records of one kind, such as removals or program facts, with New, Edit and Delete. Changes
// the caller's copies, which the caller saves; Cancel undoes everything.
#include <algorithm>
#include <concepts>
#include <functional>
#include <vector>

#include "platform/alerts.h"
#include "platform/dates.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "platform/text.h"

template <class Record, class Row = Record>  // Row: the record and its number, from 1
struct RecordList {
  static constexpr ItemId listItem = 2602, newItem = 1061, editItem = 1062, deleteItem = 1063, printItem = 1064;

  int form;
  const std::vector<ListColumn<Row>>& columns;
  const char* none;
  std::size_t most;
  const char* tooMany;  // with %d for `most`
  std::function<bool(const Record&, const Record&)> before;
  Record fresh;
  std::function<bool(Record&)> dialog;                 // false: canceled
  std::function<std::string(const Record&)> toDelete;  // "the removal of 10/03/17", and what is deleted with it
  std::function<void(const std::vector<Row>&)> print = {};

  // True: something may have changed.
  bool edit(std::vector<Record>& edited) const {
    std::vector<Record> records = edited;
    const DlgScope window(form);
    RowList<Row> list(listItem, columns, {.doubleClick = editItem});
    List_SetNone(list, none);
    Dlg_MapKey(Key::Return, returnKey, listItem);
    show(list, records, nullptr);
    Win_Show(window);
    for (bool changed = false;;) {
      for (const ItemId ofRow : {editItem, deleteItem}) DlgItem_Enable(ofRow, list.Selected());
      ItemId hit = Dlg_Modal();
      const int row = List_FirstSelected(list);
      if (hit == returnKey) hit = row < 0 ? OK : editItem;
      if (hit == Cancel) {
        const Leaving leaving = AskSaveChanges(changed, [] { return true; });
        if (leaving == Leaving::Unsaved) return false;
        if (leaving == Leaving::Saved) hit = OK;
      }
      if (hit == OK) {
        edited = records;
        return changed;
      }
      if (hit == printItem) print(list.Rows());
      if (hit == newItem && records.size() >= most) {
        WarningBox(Fmt(tooMany, static_cast<int>(most)));
      } else if (hit == newItem || (hit == editItem && row >= 0)) {
        Record record = hit == newItem ? fresh : records[static_cast<std::size_t>(row)];
        if (!dialog(record)) continue;
        Record& stored = hit == newItem ? records.emplace_back() : records[static_cast<std::size_t>(row)];
        stored = record;
        show(list, records, &record);
        changed = true;
      } else if (hit == deleteItem && row >= 0 &&
                 Alert_Question(Alert::Delete, {toDelete(records[static_cast<std::size_t>(row)])}) == Answer::Yes) {
        records.erase(records.begin() + row);
        show(list, records, nullptr);
        changed = true;
      }
    }
  }

 private:
  static constexpr ItemId returnKey = 98;

  void show(RowList<Row>& list, std::vector<Record>& records, const Record* selected) const {
    std::ranges::stable_sort(records, before);
    std::vector<Row> rows;
    for (const Record& record : records)
      if constexpr (std::same_as<Row, Record>)
        rows.push_back(record);
      else
        rows.push_back({record, static_cast<int>(rows.size()) + 1});
    list.Show(std::move(rows));
    List_SelectRow(list, selected ? static_cast<int>(std::ranges::find(records, *selected) - records.begin()) : -1);
    DlgItem_SelectText(listItem);  // the button that had the focus may turn gray
  }
};
