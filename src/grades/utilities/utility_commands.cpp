#include "grades/utilities/utility_commands.h"

#include "platform/alerts.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/tables/schedule_slots.h"
#include "students/records/student_records.h"

namespace {
Rc clearAll(SqlErrorList& e, void (*clear)(ScheduleSlot&)) {
  SchedGradesByStuRefNum stored, cleared;
  if (const Rc rc = LoadFileIntoMem_ScheduleGrades(e, stored); !SqlSucceeded(rc)) return rc;
  for (const auto& [student, schedule] : stored) {
    if (!IsActiveGradeStudentInBuilding(MemoryList[MemList_FindStudent(student)])) continue;
    std::ranges::for_each(cleared.emplace(student, schedule).first->second.slots, clear);
  }
  return SqlUpdateSlots_ScheduleGrades(e, stored, cleared);
}

void deleteOfAllStudents(const std::string& what, void (*clear)(ScheduleSlot&)) {
  if (!MayChange(Right::Grades)) return Alert_ReadOnlyRights();
  if (Alert_Warning(Alert::Delete, {what}) != Answer::Yes) return;
  AllOrNothing deleting;
  if (!RefreshMemoryList() || !LockScheduleGrades_AllStudents()) return;
  SqlErrorList e;
  Rc rc = clearAll(e, clear);
  if (SqlSucceeded(rc)) rc = deleting.commit(e);
  SqlSucceededOrTold(rc, e, "The " + what + " could not be deleted. Nothing has been changed.");
}
}  // namespace

void DeleteComments() {
  deleteOfAllStudents("Comments", [](ScheduleSlot& slot) { slot.first.comment = {}; });
}

void DeleteMidtermGradesAndComments() {
  deleteOfAllStudents("Midterm Grades and Comments", [](ScheduleSlot& slot) {
    slot.midterm = {.subTerm = {0, 0, 0, slot.midterm.subTerm.back()}};  // the fourth is no grade of this program
  });
}

void TranscriptLinkerNotice() {
  WarningBox(
      "This feature is no longer available, please use the transcript linker instead. For any questions call our Tech "
      "Support.");
}
