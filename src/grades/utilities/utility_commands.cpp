#include "grades/utilities/utility_commands.h"

#include "platform/alerts.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/tables/schedule_slots.h"
#include "students/named_students.h"
#include "students/records/student_records.h"

namespace {
// `cleared` gets the schedules that it changes.
Rc clearAll(SqlErrorList& e, void (*clear)(ScheduleSlot&), SchedGradesByStuRefNum& stored,
            SchedGradesByStuRefNum& cleared) {
  const Rc rc = LoadFileIntoMem_ScheduleGrades(e, stored);
  for (const auto& [student, schedule] : stored) {
    if (!IsActiveGradeStudentInBuilding(MemoryList[MemList_FindStudent(student)])) continue;
    StuSchedGradesRec without = schedule;
    std::ranges::for_each(without.slots, clear);
    if (without != schedule) cleared.emplace(student, without);
  }
  return rc;
}

// Locks the schedules to count them, and again to change them, so that nobody waits for the user's answer.
void deleteOfAllStudents(const std::string& what, void (*clear)(ScheduleSlot&)) {
  if (!MayChange(Right::Grades)) return Alert_ReadOnlyRights();
  for (std::optional<std::size_t> agreed;;) {
    SchedGradesByStuRefNum stored, cleared;
    {
      AllOrNothing deleting;
      if (!RefreshMemoryList() || !LockScheduleGrades_AllStudents()) return;
      SqlErrorList e;
      Rc rc = clearAll(e, clear, stored, cleared);
      const bool applies = agreed == cleared.size();
      if (SqlSucceeded(rc) && applies) rc = SqlUpdateSlots_ScheduleGrades(e, stored, cleared);
      if (SqlSucceeded(rc) && applies) rc = deleting.commit(e);
      if (!SqlSucceededOrTold(rc, e, "The " + what + " could not be deleted. Nothing has been changed.") || applies)
        return;
    }
    agreed = cleared.size();
    if (Alert_Warning(Alert::Delete, {what + " for " + StudentsHereText(*agreed)}) != Answer::Yes) return;
  }
}
}  // namespace

void DeleteComments() {
  deleteOfAllStudents("Comments", [](ScheduleSlot& slot) { slot.first.comment = {}; });
}

void DeleteMidtermGradesAndComments() {
  deleteOfAllStudents("Midterm Grades and Comments", [](ScheduleSlot& slot) {
    slot.midterm = {.subTerm = {0, 0, 0, slot.midterm.subTerm.back()}};  // this program doesn't use the fourth
  });
}

void TranscriptLinkerNotice() {
  WarningBox(
      "This feature is no longer available, please use the transcript linker instead. For any questions call our Tech "
      "Support.");
}
