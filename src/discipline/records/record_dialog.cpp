#include "discipline/records/record_dialog.h"

#include <algorithm>

#include "platform/days.h"
#include "platform/fields.h"
#include "session/codes/code_items.h"
#include "session/draft.h"
#include "session/session.h"
#include "students/records/student_records.h"
#include "students/student_values.h"

namespace {
constexpr int form = 179;
constexpr ItemId numberLabel = 2501, nameLabel = 2502, dateField = 1101, timeField = 1102, violationChoice = 2703,
                 cancelOrRevert = 1061;
constexpr int longestComment = 254, longestTime = 8;

struct Entry : DisciplineRec {  // with DateAndTime split in two
  Seconds1904 day = 0;
  int timeOfDay = 0;
  bool operator==(const Entry&) const = default;
};

Entry entryOf(const DisciplineRec& record) {
  const Seconds1904 timeOfDay = record.DateAndTime % SecondsPerDay;
  return {record, record.DateAndTime - timeOfDay, static_cast<int>(timeOfDay)};
}

bool write(Entry& now) {
  now.DateAndTime = now.day ? now.day + now.timeOfDay : 0;
  return WriteDisciplineRecord(now);
}

Draft<Entry>::Kind kindOfNew(std::uint32_t student) {
  const auto add = [](Entry& now) {
    SqlErrorList e;
    AllOrNothing adding;
    return SqlSucceededOrTold(RefuseGoneStudent(e, now.StuRefNum), e, "") && write(now) && adding.keep();
  };
  return {.what = "this record",
          .right = Right::Discipline,
          .tables = {&names::Discipline},
          .read = [=](bool) { return std::optional(entryOf({.StuRefNum = student})); },
          .add = add};
}

Draft<Entry>::Kind kindOf(std::int32_t number) {
  const auto read = [=](bool) -> std::optional<Entry> {
    const std::optional<DisciplineRec> record = ReadDisciplineRecord(number);
    return record ? std::optional(entryOf(*record)) : std::nullopt;
  };
  const auto join = [](const Entry& latest, const Entry& stored, const Entry& now, Overlap& both) {
    const auto dateAndTime = [](auto& entry) { return std::tie(entry.day, entry.timeOfDay); };
    return JoinParts(latest, stored, now, both, dateAndTime, &Entry::ViolationCode, &Entry::ConsequenceCode1,
                     &Entry::ConsequenceCode2, &Entry::Locations, &Entry::ReportingPerson, &Entry::Comment1,
                     &Entry::Comment2);
  };
  return {.what = "this record",
          .right = Right::Discipline,
          .tables = {&names::Discipline},
          .key = number,
          .row = [=](SqlErrorList& e) { return SqlLockRowByKey(e, names::Discipline, "RecordNum", number); },
          .read = read,
          .write = [](Entry now, auto&) { return write(now); },
          .join = join};
}

// Code 0, and all codes up to the last that has a name.
std::vector<std::string> entriesOf(const DisciplineCodeNames& names) {
  std::vector<std::string> entries(names.begin(), names.end());
  while (!entries.empty() && Str_Trim(entries.back()).empty()) entries.pop_back();
  std::ranges::transform(entries, entries.begin(), Combo_Text);
  return entries;
}

Field<Entry> timeOfDayField() {
  return {.item = timeField,
          .show = [](const Entry& entry) { FieldText_Show(timeField, Time_ToText(entry.timeOfDay), longestTime); },
          .take =
              [](Entry& entry) {
                const std::optional<int> time = DisciplineTime_Parse(DlgItem_GetText(timeField));
                entry.timeOfDay = time.value_or(entry.timeOfDay);
                return time.has_value();
              },
          .refused = "Enter a time with AM or PM, such as 1:30 PM.",
          .typed = true};
}

std::vector<Field<Entry>> fieldsOf(const DisciplineCodeTables& codes) {
  return {Field_Date(dateField, &Entry::day, {.year = CurrentSchoolYear}),
          timeOfDayField(),
          Field_Choice(violationChoice, &DisciplineRec::ViolationCode, entriesOf(codes.violations), 0),
          Field_Text(1104, &DisciplineRec::Locations),
          Field_Text(1103, &DisciplineRec::ReportingPerson),
          Field_Choice(2704, &DisciplineRec::ConsequenceCode1, entriesOf(codes.consequences), 0),
          Field_Choice(2705, &DisciplineRec::ConsequenceCode2, entriesOf(codes.consequences), 0),
          Field_Text(1105, &DisciplineRec::Comment1, longestComment),
          Field_Text(1106, &DisciplineRec::Comment2, longestComment)};
}
}  // namespace

std::int32_t EditDisciplineRecord(const DisciplineRec& wanted, int row, const StudentSummaryRecord& student,
                                  const DisciplineCodeTables& codes) {
  const bool isNew = wanted.RecordNum == 0;
  Draft<Entry> record(isNew ? kindOfNew(wanted.StuRefNum) : kindOf(wanted.RecordNum));
  if (!record.open()) return wanted.RecordNum;
  if (isNew) record.now = entryOf(wanted);

  const DlgScope dialog(form);
  DlgItem_SetTextNoFocus(numberLabel, isNew ? "NEW" : std::to_string(row));
  DlgItem_SetTextNoFocus(nameLabel, FormatStudentName_LastFirstM(student));
  DlgItem_SetTextNoFocus(cancelOrRevert, isNew ? "Cancel" : "Revert");
  Fields<Entry> fields(fieldsOf(codes));
  const bool needsViolation = isNew && entriesOf(codes.violations).size() > 1;
  const auto store = [&] {
    if (needsViolation && record.now.ViolationCode == 0) {
      DlgItem_Refuse(violationChoice, "Choose the violation.");
      return false;
    }
    const bool isStored = record.save();
    fields.Replace(record.now);
    fields.changed = record.changed();
    return isStored;
  };
  fields.Replace(record.now);
  DlgItem_SelectText(dateField);
  Win_Show(dialog);

  for (;;) {
    DlgItem_Enable(cancelOrRevert, isNew || fields.changed);
    const ItemId hit = Dlg_Modal();
    if (hit == cancelOrRevert) {
      if (isNew || !record.open()) break;
      fields.Replace(record.now);
      DlgItem_SelectText(dateField);
      continue;
    }
    const bool accepted = fields.Accept(hit == Cancel ? OK : hit, record.now);  // Escape may still lead to saving
    if (fields.changed && !isNew && !record.take())
      fields.Replace(record.now);
    else if (accepted && hit == OK && store())
      break;
    else if (accepted && hit == Cancel && AskSaveChanges(fields.changed, store) != Leaving::Stay)
      break;
  }
  return record.stored().RecordNum;
}

void RemoveDisciplineRecord(const DisciplineRec& shown) {
  Draft<Entry> record(kindOf(shown.RecordNum));
  if (!record.open()) return;
  if (record.stored() == entryOf(shown))
    record.remove([&] { return DeleteDisciplineRecord(shown.RecordNum); });
  else
    WarningBox(
        "Someone else has changed this record in the meantime.  It has not been deleted.  Please look at it again.");
}
