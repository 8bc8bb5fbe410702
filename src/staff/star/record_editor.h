#pragma once
// Window: the part of a staff window that shows one record as a draft.
#include "platform/fields.h"
#include "session/codes/student_codes.h"
#include "session/draft.h"
#include "session/read_only.h"
#include "staff/staff_records.h"

namespace staff {
constexpr ItemId AddButton = 1061, DeleteButton = 1062, SaveButton = 1063, ReadOnlyLabel = 2702, ScrollBar = 2800;
constexpr std::int16_t NewIndex = -1;  // a new record gets its index when it is saved

template <class Record>
typename Draft<Record>::Kind KindOfNew(const Record& blank) {
  return {.what = "this record",
          .right = Right::StateReporting,
          .tables = {&StaffTableOf(blank)},
          .read = [=](bool) { return std::optional(blank); },
          .add = [](Record& now) { return AddStaffRecord(now); }};
}

template <class Record>
typename Draft<Record>::Kind KindOf(int index) {
  const TableName& table = StaffTableOf(Record());
  const int number = index + 1;
  const auto read = [=](bool) {
    std::optional<Record> record;
    if (ReadStaffRecord(index, record) && !record) WarningBox("This record no longer exists.");
    return record;
  };
  return {.what = "this record",
          .right = Right::StateReporting,
          .tables = {&table},
          .key = number,
          .row = [=, &table](SqlErrorList& e) { return SqlLockRowByKey(e, table, "RecordNum", number); },
          .read = read,
          .write = [](auto& now, auto&) { return SaveStaffRecord(now); },
          .join = [](auto& latest, auto& stored, auto& now,
                     Overlap& both) { return JoinColumns(Record::table(), latest, stored, now, both); }};
}

template <class Record>
class RecordEditor {
 public:
  explicit RecordEditor(const std::vector<Field<Record>>& fields) : fields_(fields) {
    for (const Field<Record>& field : fields)
      if (field.typed) textItems_.push_back(field.item);
    DlgItem_Enable(AddButton, StateDataWritableFlag);
  }

  const Record& record() const { return draft_->now; }
  bool isNew() const { return draft_->stored().Index == NewIndex; }

  bool show(int index) {
    draft_.emplace(KindOf<Record>(index));
    if (!draft_->open()) return false;
    draft_->showAccess(ReadOnlyLabel);
    showRecord();
    return true;
  }
  void showNew(Record defaults) {
    Record blank;
    blank.Index = defaults.Index = NewIndex;
    if constexpr (std::is_same_v<Record, StaffAssignmentRec>) blank.ParentStaffRecNum = defaults.ParentStaffRecNum;
    draft_.emplace(KindOfNew(blank));
    draft_->open();
    draft_->now = defaults;
    ReadOnly_Show(ReadOnlyLabel, "");
    showRecord();
  }
  void showNothing() {
    showNew({});
    for (const ItemId item : textItems_) {
      DlgItem_SetTextNoFocus(item, "");
      DlgItem_Enable(item, false);
    }
  }

  void enableButtons() const {
    DlgItem_Enable(SaveButton, fields_.changed);
    DlgItem_Enable(DeleteButton, StateDataWritableFlag && !isNew());
  }

  // Call once for each hit. False: it was refused.
  bool accept(ItemId hit) {
    const bool accepted = fields_.Accept(hit, draft_->now);
    if (!fields_.changed || isNew() || draft_->take()) return accepted;
    showRecord();
    return false;
  }

  // Afterwards, show it again, or another one. False: not all that was typed is stored, and the user knows.
  bool save() {
    if constexpr (std::is_base_of_v<StaffPerson, Record>)
      for (const auto flag : StaffEthnicityFlags) draft_->now.*flag = BoolToYesNoCode(IsYesCode(draft_->now.*flag));
    const bool isStored = draft_->save();
    showRecord();
    return isStored;
  }

  Leaving leave(SaveQuestion question = {.canCancel = false}) {
    if (!accept(ScrollBar)) return Leaving::Stay;
    return AskSaveChanges(
        draft_->changed(), [this] { return save(); }, question);
  }

  bool remove() {
    const bool isDeleted = draft_->remove([this] { return DeleteStaffRecord(draft_->stored()); });
    if (!isDeleted) showRecord();
    return isDeleted;
  }

 private:
  void showRecord() {
    fields_.Replace(draft_->now);
    fields_.changed = draft_->changed();
    for (const ItemId item : textItems_) DlgItem_Enable(item, true);
  }

  std::optional<Draft<Record>> draft_;
  Fields<Record> fields_;
  std::vector<ItemId> textItems_;
};
}  // namespace staff
