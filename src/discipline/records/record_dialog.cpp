#include "discipline/records/record_dialog.h"

#include <algorithm>

#include "platform/days.h"
#include "platform/fields.h"
#include "session/codes/code_items.h"
#include "session/rights.h"
#include "session/session.h"
#include "students/student_values.h"

namespace {
constexpr int form = 179;
constexpr ItemId numberLabel = 2501, nameLabel = 2502, dateField = 1101, timeField = 1102, cancelOrRevert = 1061;
constexpr int longestComment = 254, longestTime = 8;

struct Draft : DisciplineRec {  // with DateAndTime in its two halves
  Seconds1904 day = 0;
  int timeOfDay = 0;
  bool operator==(const Draft&) const = default;
};

Draft draftOf(const DisciplineRec& record) {
  const Seconds1904 timeOfDay = record.DateAndTime % SecondsPerDay;
  return {record, record.DateAndTime - timeOfDay, static_cast<int>(timeOfDay)};
}

DisciplineRec recordOf(const Draft& draft) {
  DisciplineRec record = draft;
  record.DateAndTime = draft.day == 0 ? 0 : draft.day + draft.timeOfDay;
  return record;
}

// Code 0 and all up to the last that has a name.
std::vector<std::string> entriesOf(const DisciplineCodeNames& names) {
  std::vector<std::string> entries(names.begin(), names.end());
  while (!entries.empty() && Str_Trim(entries.back()).empty()) entries.pop_back();
  std::ranges::transform(entries, entries.begin(), Combo_Text);
  return entries;
}

Field<Draft> timeOfDayField() {
  return {.item = timeField,
          .show = [](const Draft& draft) { FieldText_Show(timeField, Time_ToText(draft.timeOfDay), longestTime); },
          .take =
              [](Draft& draft) {
                const std::optional<int> time = DisciplineTime_Parse(DlgItem_GetText(timeField));
                draft.timeOfDay = time.value_or(draft.timeOfDay);
                return time.has_value();
              },
          .refused = "Enter a time with AM or PM, such as 1:30 PM.",
          .typed = true};
}

std::vector<Field<Draft>> fieldsOf(const DisciplineCodeTables& codes) {
  return {Field_Date(dateField, &Draft::day, {.year = CurrentSchoolYear}),
          timeOfDayField(),
          Field_Choice(2703, &DisciplineRec::ViolationCode, entriesOf(codes.violations), 0),
          Field_Text(1104, &DisciplineRec::Locations),
          Field_Text(1103, &DisciplineRec::ReportingPerson),
          Field_Choice(2704, &DisciplineRec::ConsequenceCode1, entriesOf(codes.consequences), 0),
          Field_Choice(2705, &DisciplineRec::ConsequenceCode2, entriesOf(codes.consequences), 0),
          Field_Text(1105, &DisciplineRec::Comment1, longestComment),
          Field_Text(1106, &DisciplineRec::Comment2, longestComment)};
}
}  // namespace

bool EditDisciplineRecord(DisciplineRec& record, int number, const StudentSummaryRecord& student,
                          const DisciplineCodeTables& codes) {
  const bool isNew = record.RecordNum == 0;
  const DlgScope dialog(form);
  DlgItem_SetTextNoFocus(numberLabel, isNew ? "NEW" : std::to_string(number));
  DlgItem_SetTextNoFocus(nameLabel, FormatStudentName_LastFirstM(student));
  DlgItem_SetTextNoFocus(cancelOrRevert, isNew ? "Cancel" : "Revert");
  Fields<Draft> fields(fieldsOf(codes));
  Draft draft;
  const auto showRecord = [&] {
    draft = draftOf(record);
    fields.Replace(draft);
  };
  const auto store = [&] {
    DisciplineRec edited = recordOf(draft);
    if (!WriteDisciplineRecord(edited, record)) return false;
    record = edited;
    return true;
  };
  showRecord();
  DlgItem_SelectText(dateField);
  Win_Show(dialog);

  for (;;) {
    DlgItem_Enable(cancelOrRevert, isNew || fields.changed);
    const ItemId hit = Dlg_Modal();
    if (isNew && hit == cancelOrRevert) return false;
    if (hit == cancelOrRevert) {
      if (ReadDisciplineRecord(record.RecordNum, false, record) != DisciplineRead::Found) return true;
      showRecord();
      DlgItem_SelectText(dateField);
      continue;
    }
    const bool accepted = fields.Accept(hit == Cancel ? OK : hit, draft);  // Escape may still lead to saving
    if (fields.changed && !MayChange(Right::Discipline)) {
      showRecord();
      Alert_ReadOnlyRights();
    } else if (accepted && hit == OK) {
      if (!(isNew || fields.changed) || store()) return true;
    } else if (accepted && hit == Cancel) {
      if (AskSaveChanges(fields.changed, store) != Leaving::Stay) return record.RecordNum != 0;
    }
  }
}
