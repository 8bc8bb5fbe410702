#pragma once
// Window: a list of records next to the details of the selected one. Changes go to the record that was shown, and the
// selection follows that record when a new name moves it in the list. The list owns copies of the records; the window
// writes them. See shell/user_privileges.cpp for an example.
//
//   DetailList<Room> rooms({.list = 2601, .columns = {...}, .fields = {...}, .before = byName});
//   rooms.Load(stored);
//   for (;;) {
//     const ItemId hit = Dlg_Modal();
//     if (!rooms.Accept(hit)) continue;
//     ...  // Add, Remove; if (rooms.Changed()) write(rooms.Records())
//   }
#include <algorithm>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "platform/fields.h"
#include "platform/lists.h"

template <class Rec>
struct DetailSetup {
  ItemId list = 0;
  std::vector<ListColumn<Rec>> columns;
  std::vector<Field<Rec>> fields;                           // gray while no record is shown
  std::vector<ItemId> needRecord = {};                      // other items that are gray then, such as Delete
  std::function<bool(const Rec&, const Rec&)> before = {};  // the list's order; none: as loaded, new ones last

  // For details that are not fields, such as an EditList or a second list.
  std::function<void(const Rec*)> show = {};      // a record is now in the fields; null: none. May gray out items
  std::function<bool(ItemId, Rec&)> accept = {};  // gets every hit, with the record that was shown; false: refused
};

template <class Rec>
class DetailList {
 public:
  explicit DetailList(DetailSetup<Rec> setup)
      : setup_(std::move(setup)), fields_(setup_.fields), list_(setup_.list, SlotColumns()) {}
  DetailList(const DetailList&) = delete;
  DetailList& operator=(const DetailList&) = delete;

  // Takes the records as they are stored. Shows the first `wanted` one, otherwise the first in the list.
  void Load(std::vector<Rec> records, const std::function<bool(const Rec&)>& wanted = {}) {
    slots_.assign(std::make_move_iterator(records.begin()), std::make_move_iterator(records.end()));
    saved_ = slots_;
    ShowOrFirst(wanted ? Find(wanted) : None);
  }

  // Call once for each hit, before the window looks at it. False: something was refused, the same record is still shown
  // and selected, and the window must ignore the hit.
  bool Accept(ItemId hit) {
    const int clicked = hit == setup_.list ? SelectedSlot() : None;
    const bool taken = TakeEdits(hit);
    if (taken && clicked != None)
      GoTo(clicked);
    else if (!taken || hit == setup_.list)
      ShowRows(shown_);
    return taken;
  }

  // Null: the list is empty. The pointer is valid until records are added or loaded.
  Rec* Shown() { return shown_ == None ? nullptr : &*slots_[shown_]; }

  // These two show a record.
  void Add(Rec record) {
    slots_.emplace_back(std::move(record));
    ShowRecord(static_cast<int>(slots_.size()) - 1);
  }
  void Select(const std::function<bool(const Rec&)>& wanted) {  // no match: the same one stays
    if (const int slot = Find(wanted); slot != None) GoTo(slot);
  }

  void Remove() {  // the record that is shown; the next one takes its place
    if (shown_ == None) return;
    ShowRows(shown_);
    List_SelectNext(list_);
    const int next = SelectedSlot();
    slots_[shown_].reset();
    const std::vector<int> left = Order();
    ShowRecord(next != shown_ ? next : left.empty() ? None : left.back());
  }

  std::vector<Rec> Records() const { return RecordsOf(slots_); }  // in the order they were loaded and added
  bool Changed() const { return Records() != RecordsOf(saved_); }

  CellList& List() { return list_; }  // for List_SetNone and the like; don't set its selection

 private:
  // A record keeps its slot, whatever is sorted or removed: the list's rows are slot numbers.
  using Slots = std::vector<std::optional<Rec>>;
  static constexpr int None = -1;

  static std::vector<Rec> RecordsOf(const Slots& slots) {
    std::vector<Rec> records;
    for (const std::optional<Rec>& slot : slots)
      if (slot) records.push_back(*slot);
    return records;
  }

  std::vector<ListColumn<int>> SlotColumns() const {
    std::vector<ListColumn<int>> columns;
    for (const ListColumn<Rec>& column : setup_.columns)
      columns.push_back({column.title, column.chars, column.align,
                         [this, &column](int slot) { return Has(slot) ? column.text(*slots_[slot]) : std::string(); }});
    return columns;
  }

  bool Has(int slot) const { return slot >= 0 && slot < static_cast<int>(slots_.size()) && slots_[slot]; }
  int SelectedSlot() const { return list_.Selected() ? *list_.Selected() : None; }

  std::vector<int> Order() const {
    std::vector<int> order;
    for (int slot = 0; slot < static_cast<int>(slots_.size()); ++slot)
      if (slots_[slot]) order.push_back(slot);
    if (setup_.before)
      std::ranges::stable_sort(order, [this](int a, int b) { return setup_.before(*slots_[a], *slots_[b]); });
    return order;
  }

  int Find(const std::function<bool(const Rec&)>& wanted) const {
    for (const int slot : Order())
      if (wanted(*slots_[slot])) return slot;
    return None;
  }

  bool TakeEdits(ItemId hit) {
    Rec* record = Shown();
    if (!record) return true;
    const Rec before = *record;
    const bool taken = fields_.Accept(hit, *record) && (!setup_.accept || setup_.accept(hit, *record));
    if (!(*record == before)) ShowRows(SelectedSlot());  // a fast user may have clicked another row already
    return taken;
  }

  void GoTo(int slot) {
    if (slot != shown_) ShowOrFirst(slot);
  }

  void ShowOrFirst(int slot) {
    ShowRecord(Has(slot) ? slot : Find([](const Rec&) { return true; }));
  }

  void ShowRecord(int slot) {
    shown_ = slot;
    ShowRows(slot);
    const Rec* record = Shown();
    for (const Field<Rec>& field : setup_.fields)
      for (int n = 0; n < field.items; ++n) DlgItem_Enable(field.item + n, record != nullptr);
    for (const ItemId item : setup_.needRecord) DlgItem_Enable(item, record != nullptr);
    fields_.Replace(record ? *record : Rec{});
    if (setup_.show) setup_.show(record);
  }

  void ShowRows(int selected) {
    list_.Show(Order());
    const std::vector<int>& rows = list_.Rows();
    const auto row = std::ranges::find(rows, selected);
    List_SelectRow(list_, row == rows.end() ? -1 : static_cast<int>(row - rows.begin()));
  }

  DetailSetup<Rec> setup_;
  Slots slots_, saved_;
  int shown_ = None;
  Fields<Rec> fields_;
  RowList<int> list_;
};
