#pragma once
// Window: the part of a staff window that shows one record, holds it while it is shown, and saves it.
#include "platform/fields.h"
#include "session/codes/student_codes.h"
#include "session/record_access.h"
#include "sql/save_lock.h"
#include "staff/staff_records.h"

namespace staff {
constexpr ItemId AddButton = 1061, DeleteButton = 1062, SaveButton = 1063, ReadOnlyLabel = 2702, ScrollBar = 2800;

template <class Record>
class RecordEditor {
 public:
  explicit RecordEditor(const std::vector<Field<Record>>& fields) : fields_(fields) {
    for (const Field<Record>& field : fields)
      if (field.typed) textItems_.push_back(field.item);
    DlgItem_Enable(AddButton, StateDataWritableFlag);
  }
  ~RecordEditor() { ReleaseRows(); }
  RecordEditor(const RecordEditor&) = delete;
  RecordEditor& operator=(const RecordEditor&) = delete;

  static constexpr ItemId OthersHaveLeft = 568;                   // a hit of no item
  ItemId idle() { return access_.pause() ? OthersHaveLeft : 0; }  // for the idle procedure

  const Record& record() const { return record_; }
  bool isNew() const { return state_ == State::New; }

  bool showAgain() {  // after that hit. False: it can't be read
    return access_.follow([this] { return show(record_.Index) != StaffRead::Failed; });
  }

  StaffRead show(int index) {
    ReleaseRows();
    const NoLockWait whetherOthersHaveIt;
    Record stored;
    stored.Index = static_cast<std::int16_t>(index);  // also of one that is shown blank
    StaffRead read = ReadStaffRecord(index, StateDataWritableFlag, stored);
    const bool isLocked = read == StaffRead::Found && StateDataWritableFlag;
    if (read == StaffRead::Held) read = ReadStaffRecord(index, false, stored);
    if (read == StaffRead::Missing) Sound_Beep();
    enter(read != StaffRead::Found ? State::Missing : isLocked ? State::Locked : State::Viewed, stored);
    return read;
  }
  void showNew(const Record& defaults) {  // it is stored when it is saved
    ReleaseRows();
    enter(State::New, defaults);
  }
  void showNothing() {
    ReleaseRows();
    enter(State::Nothing, {});
  }

  void enableButtons() const {
    DlgItem_Enable(SaveButton, isChanged());
    DlgItem_Enable(DeleteButton, state_ == State::Locked);
  }

  // Once for each hit. False: it was refused.
  bool accept(ItemId hit) {
    const bool accepted = fields_.Accept(hit, record_);
    if (!fields_.changed || state_ == State::Locked || state_ == State::New) return accepted;
    enter(state_, stored_);
    access_.refuse();
    return false;
  }

  // Afterwards it is to be shown again, or another one. False: not all that was typed is stored, and the user knows.
  bool save() {
    if constexpr (std::is_base_of_v<StaffPerson, Record>)
      for (const auto flag : StaffEthnicityFlags) record_.*flag = BoolToYesNoCode(IsYesCode(record_.*flag));
    Overlap both;
    if (isNew() && !RowsStillLocked()) ReleaseRows();
    if (!(isNew() ? AddStaffRecord(record_) : joinLatest(both) && SaveStaffRecord(record_))) return false;
    state_ = State::Viewed;  // nobody holds it, but no mark is to say so for a moment
    stored_ = record_;
    fields_.Replace(record_);
    if (!both.keepsTheirs) return true;
    show(record_.Index);
    DlgItem_SelectText(DlgItem_WithFocus());  // whose value may be another one now
    return false;
  }

  Leaving leave(SaveQuestion question = {.canCancel = false}) {
    if (!accept(ScrollBar)) return Leaving::Stay;
    return AskSaveChanges(
        isChanged(), [this] { return save(); }, question);
  }

  bool remove() {
    const std::optional<Record> latest = holdAgain();
    if (!latest) return false;
    if (*latest == stored_) return DeleteStaffRecord(record_);
    WarningBox("Another user has changed this record.  It has not been deleted: please look again.");
    show(record_.Index);
    return false;
  }

 private:
  enum class State { Nothing, Missing, Viewed, Locked, New };

  bool isChanged() const { return fields_.changed || isNew(); }

  void enter(State state, const Record& record) {
    state_ = state;
    record_ = stored_ = record;
    fields_.Replace(record_);
    for (const ItemId item : textItems_) {
      if (state == State::Nothing || state == State::Missing) DlgItem_SetTextNoFocus(item, "");
      DlgItem_Enable(item, state != State::Nothing);
    }
    if (state == State::Nothing || state == State::New)
      access_.clear();
    else
      access_.show(state == State::Locked, StaffTableOf(record), record.Index);
  }

  // The lock may have ended with the connection. None: others have the record, or it is gone, and the user knows.
  std::optional<Record> holdAgain() {
    if (RowsStillLocked()) return stored_;
    ReleaseRows();
    Record latest;
    const StaffRead read = ReadStaffRecord(record_.Index, true, latest);
    if (read == StaffRead::Found) return latest;
    if (read == StaffRead::Missing) WarningBox("This record no longer exists.");
    if (read == StaffRead::Held) Alert_ReadOnlyRecord(Right::StateReporting, StaffTableOf(record_), record_.Index);
    ReleaseRows();  // so that the next Save asks again
    return {};
  }

  bool joinLatest(Overlap& both) {
    const std::optional<Record> latest = holdAgain();
    if (!latest || *latest == stored_) return latest.has_value();
    const auto join = [&](Overlap& found) { return JoinColumns(Record::table(), *latest, stored_, record_, found); };
    record_ = JoinOrAsk(join, "this record", both);
    stored_ = *latest;
    fields_.Replace(record_);
    fields_.changed = true;  // until it is stored
    return true;
  }

  RecordAccess access_{{ReadOnlyLabel, Right::StateReporting, "this record", "staff data"}};
  Fields<Record> fields_;
  std::vector<ItemId> textItems_;
  Record record_, stored_;
  State state_ = State::Nothing;
};
}  // namespace staff
