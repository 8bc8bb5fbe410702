#include "state/minnesota/graduation/imports/teacher_standards.h"

#include <algorithm>

#include "session/course_table.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/tables/Sql_Incoming.h"
#include "state/minnesota/graduation/high_standards.h"

namespace graduation {
namespace {
bool stillTakesCourse(const IncomingHighStandardRow& sent, const StuSchedGradesRec& schedule) {
  return sent.CourseNumber > 0 && std::ranges::any_of(schedule.slots, [&](const ScheduleSlot& slot) {
           return slot.course == sent.CourseNumber && GetSectionTerm(slot.course, slot.section) == sent.TermNumber;
         });
}

StandardsHighRow rowOf(const IncomingHighStandardRow& sent, std::string_view teacherName) {
  return {.StuRefNum = sent.StuRefNum,
          .HighStandardNum = sent.HighStandardNumber,
          .Result = sent.Result,
          .TestDate = sent.Date,
          .CourseNum = sent.CourseNumber,
          .CourseName = allCourses[sent.CourseNumber].CourseName.view(),
          .Teacher = teacherName,
          .Comment = sent.Comment,
          .Status = sent.Status,
          .TechRequirement = sent.TechRequirement,
          .CourseYear = static_cast<std::int16_t>(CurrentSchoolYear + 1)};
}

// A result takes the place of the standard's rows that have none yet.
Rc postStudent(SqlErrorList& errors, std::span<const IncomingHighStandardRow> sentRows, std::string_view teacherName) {
  const std::uint32_t stuRefNum = sentRows.front().StuRefNum;
  if (MemList_FindStudent(stuRefNum) == 0) return 0;
  StuSchedGradesRec schedule;
  HighRows stored;
  Rc rc = SqlFetchOneStudent_ScheduleGrades(errors, schedule, 0, stuRefNum);
  if (SqlSucceededOrNoData(rc)) rc = SqlFetchByStuRefNum_Standards_High(errors, stuRefNum, stored);
  HighRows added;
  for (const IncomingHighStandardRow& sent : sentRows) {
    if (!SqlSucceeded(rc) || sent.Result == NoHighResult || !stillTakesCourse(sent, schedule)) continue;
    const StandardsHighRow row = rowOf(sent, teacherName);
    if (IsDuplicateHighStandardRow(row, stored) || IsDuplicateHighStandardRow(row, added)) continue;
    const auto isOpen = [&](const StandardsHighRow& old) {
      return old.HighStandardNum == row.HighStandardNum && old.Result == NoHighResult;
    };
    if (std::erase_if(stored, isOpen) > 0)
      rc = SqlDeleteByStuRefNumAndHighStandardNum_Standards_High(errors, stuRefNum, row.HighStandardNum, NoHighResult);
    added.push_back(row);
  }
  return SqlSucceeded(rc) ? SqlInsert_Standards_High(errors, added) : rc;
}

Rc postAll(SqlErrorList& errors, std::span<IncomingHighStandardRow> sent, std::string_view teacherName) {
  for (IncomingHighStandardRow& row : sent)
    if (row.StuRefNum == 0) row.StuRefNum = StuRefNumOf(row.StudentRecordNumber);
  std::ranges::stable_sort(sent, {}, &IncomingRow::StuRefNum);
  while (!sent.empty()) {
    const std::size_t own = std::ranges::equal_range(sent, sent.front().StuRefNum, {}, &IncomingRow::StuRefNum).size();
    if (const Rc rc = postStudent(errors, sent.first(own), teacherName); !SqlSucceeded(rc)) return rc;
    sent = sent.subspan(own);
  }
  return 0;
}
}  // namespace
}  // namespace graduation

Posted ImportTeacherHighStandards(int teacher, std::string_view teacherName) {
  const IncomingTeacherKey key{CurrentSchoolYear, static_cast<std::int16_t>(LoggedInBuilding()),
                               static_cast<std::int16_t>(teacher)};
  SqlErrorList errors;
  std::string failure = "There was a problem writing a Student Graduation Standard record.";
  {
    AllOrNothing writing;
    std::vector<IncomingHighStandardRow> sent;
    Rc rc = ReadByTeacher_Incoming(errors, key, sent);
    if (SqlSucceededOrNoData(rc) && sent.empty()) return Posted::NothingWaiting;
    if (SqlSucceeded(rc)) rc = graduation::postAll(errors, sent, teacherName);
    if (SqlSucceeded(rc)) {
      failure = Fmt("Error removing Student High Standards data for Teacher #%d.", teacher);
      rc = SqlDeleteTeacher_Incoming(errors, names::IncomingStandardsMN, key, sent.size());
    }
    if (SqlSucceeded(rc) && SqlSucceeded(writing.commit(errors))) return Posted::Yes;
  }
  DisplaySqlError(failure, errors);
  return Posted::Failed;
}
