#include "attendance/reasons/cutoffs_dialog.h"

#include <set>

#include "platform/fields.h"
#include "session/student_index.h"

namespace attendance {
namespace {
constexpr int highestGrade = 12, grades = highestGrade + 1;
constexpr IntRange periods{0, 9};

// The half days from the highest grade down, then the full days.
constexpr ItemId firstField = 1101, endOfFields = firstField + 2 * grades;
int gradeOf(ItemId field) { return highestGrade - (field - firstField) % grades; }

auto& cutoffOf(ReasonsAndCutoffs& settings, ItemId field) {
  AttendanceCutoff& cutoff = settings.AttendanceCutoffs[gradeOf(field)];
  return field < firstField + grades ? cutoff.HalfDayCutoff : cutoff.FullDayCutoff;
}
}  // namespace

std::vector<int> gradesWithStudents() {
  std::set<int> found;
  for (const StudentSummaryRecord& student : MemoryList)
    if (IsActiveGradeStudentInBuilding(student)) found.insert(student.Grade);
  return {found.rbegin(), found.rend()};
}

bool EditCutoffsDialog(ReasonsAndCutoffs& settings) {
  const DlgScope dialog(165);
  const std::vector<int> present = gradesWithStudents();
  for (ItemId field = firstField; field < endOfFields; ++field) {
    DlgItem_SetTextNoFocus(field, std::to_string(cutoffOf(settings, field)));
    DlgItem_Show(field, std::ranges::count(present, gradeOf(field)) > 0);
  }
  Win_Show(dialog);
  if (!present.empty()) DlgItem_SelectText(firstField + highestGrade - present.front());
  bool changed = false;
  for (ItemId hit; (hit = Dlg_Modal()) != OK;) {
    if (hit < firstField || hit >= endOfFields || Dlg_Event().what != DlgEvent::Changed) continue;
    const std::optional<int> typed = FieldText_InRanges(hit, {&periods, 1});
    if (!typed) {
      Sound_Beep();
      DlgItem_SetText(hit, std::to_string(periods.high));
      DlgItem_SelectText(hit);
    }
    cutoffOf(settings, hit) = static_cast<std::uint8_t>(typed.value_or(periods.high));
    changed = true;
  }
  return changed;
}
}  // namespace attendance
