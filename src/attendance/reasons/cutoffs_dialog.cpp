#include "attendance/reasons/cutoffs_dialog.h"

#include <set>

#include "platform/fields.h"
#include "session/student_index.h"

namespace attendance {
namespace {
constexpr int highestGrade = 12, grades = highestGrade + 1;
constexpr IntRange periods{0, 9};

// The half-day fields from the highest grade down, then the full-day ones.
constexpr ItemId firstField = 1101, endOfFields = firstField + 2 * grades;
int gradeOf(ItemId field) { return highestGrade - (field - firstField) % grades; }

auto& cutoffOf(auto& settings, ItemId field) {
  auto& cutoff = settings.AttendanceCutoffs[gradeOf(field)];
  return field < firstField + grades ? cutoff.HalfDayCutoff : cutoff.FullDayCutoff;
}

Field<ReasonsAndCutoffs> cutoffField(ItemId item) {
  return {.item = item,
          .show = [=](const auto& settings) { DlgItem_SetTextNoFocus(item, std::to_string(cutoffOf(settings, item))); },
          .take =
              [=](ReasonsAndCutoffs& settings) {
                const std::optional<int> typed = FieldText_InRanges(item, {&periods, 1});
                if (typed) cutoffOf(settings, item) = static_cast<std::uint8_t>(*typed);
                return typed.has_value();
              },
          .refused = FieldText_RangesRefusal({&periods, 1}),
          .typed = true};
}
}  // namespace

std::vector<int> gradesWithCutoffs() {
  std::set<int> found;
  for (const StudentSummaryRecord& student : MemoryList)
    if (IsActiveGradeStudentInBuilding(student)) found.insert(student.Grade);
  if (found.empty())  // the office enters cutoffs before the students
    for (int grade = 0; grade <= highestGrade; ++grade) found.insert(grade);
  return {found.rbegin(), found.rend()};
}

bool EditCutoffsDialog(ReasonsAndCutoffs& settings) {
  const DlgScope dialog(165);
  const std::vector<int> present = gradesWithCutoffs();
  std::vector<Field<ReasonsAndCutoffs>> all;
  for (ItemId field = firstField; field < endOfFields; ++field)
    all.push_back(Field_PutBack(cutoffField(field)).when([=, grade = gradeOf(field)](const auto&) {
      return std::ranges::count(present, grade) > 0;
    }));
  Fields<ReasonsAndCutoffs> fields(std::move(all));
  fields.Show(settings);
  Win_Show(dialog);
  if (!present.empty()) DlgItem_SelectText(firstField + highestGrade - present.front());
  for (;;)
    if (const ItemId hit = Dlg_Modal(); fields.Accept(hit, settings) && hit == OK) return fields.changed;
}
}  // namespace attendance
