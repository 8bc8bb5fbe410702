#include "state/minnesota/graduation/imports/teacher_standards.h"

#include <algorithm>

#include "session/course_table.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/tables/Sql_Incoming.h"
#include "sql/tables/schedule_slots.h"
#include "state/minnesota/graduation/high_standards.h"

namespace graduation {
namespace {
bool stillTakesCourse(const IncomingHighStandardRow& sent, const StuSchedGradesRec& schedule) {
  return sent.CourseNumber > 0 && std::ranges::any_of(schedule.slots, [&](const ScheduleSlot& slot) {
           return slot.course == sent.CourseNumber && GetSectionTerm(slot.course, slot.section) == sent.TermNumber;
         });
}

std::string leftOutOf(const IncomingHighStandardRow& sent) {
  const bool hasCourse = IsCourseNumber(sent.CourseNumber);
  return TeacherToOffice_LeftOut(
      Fmt("standard %s", sent.HighStandardNumber.c_str()), MemList_FindStudent(sent.StuRefNum),
      hasCourse ? allCourses[sent.CourseNumber].CourseName.c_str() : "no course", "not in this class");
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

// A result replaces the standard's rows that have none yet.
Rc postAll(SqlErrorList& errors, std::span<IncomingHighStandardRow> sent, std::string_view teacherName,
           std::vector<std::string>& leftOut) {
  std::vector<std::int64_t> students;
  for (IncomingHighStandardRow& row : sent) {
    if (row.StuRefNum == 0) row.StuRefNum = StuRefNumOf(row.StudentRecordNumber);
    if (MemList_FindStudent(row.StuRefNum) != 0) students.push_back(row.StuRefNum);
  }
  SchedGradesByStuRefNum schedules;
  std::unordered_map<std::uint32_t, HighRows> standards;
  Rc rc = SqlFetchSections_ScheduleGrades(errors, students, schedules);
  if (SqlSucceeded(rc)) rc = SqlFetchStudents_Standards_High(errors, students, standards);
  HighRows added;
  for (const IncomingHighStandardRow& result : sent) {
    if (!SqlSucceeded(rc)) return rc;
    if (result.Result == NoHighResult) continue;
    if (!stillTakesCourse(result, schedules[result.StuRefNum])) {
      leftOut.push_back(leftOutOf(result));
      continue;
    }
    const StandardsHighRow row = rowOf(result, teacherName);
    HighRows& own = standards[row.StuRefNum];
    if (IsDuplicateHighStandardRow(row, own)) continue;
    const auto isOpen = [&](const StandardsHighRow& old) {
      return old.HighStandardNum == row.HighStandardNum && old.Result == NoHighResult;
    };
    if (std::erase_if(own, isOpen) > 0)
      rc = SqlDeleteByStuRefNumAndHighStandardNum_Standards_High(errors, row.StuRefNum, row.HighStandardNum,
                                                                 NoHighResult);
    own.push_back(row);
    added.push_back(row);
  }
  return SqlSucceeded(rc) ? SqlInsert_Standards_High(errors, added) : rc;
}
}  // namespace
}  // namespace graduation

Posted ImportTeacherHighStandards(int teacher, std::string_view teacherName, std::vector<std::string>& leftOut) {
  const IncomingTeacherKey key{CurrentSchoolYear, static_cast<std::int16_t>(LoggedInBuilding()),
                               static_cast<std::int16_t>(teacher)};
  SqlErrorList errors;
  std::string failure = "There was a problem writing a Student Graduation Standard record.";
  std::vector<std::string> leftOutNow;
  AllOrNothing writing;
  std::vector<IncomingHighStandardRow> sent;
  Rc rc = ReadByTeacher_Incoming(errors, key, sent);
  if (SqlSucceededOrNoData(rc) && sent.empty()) return Posted::NothingWaiting;
  if (SqlSucceeded(rc)) rc = graduation::postAll(errors, sent, teacherName, leftOutNow);
  if (SqlSucceeded(rc)) {
    failure = Fmt("Error removing Student High Standards data for Teacher #%d.", teacher);
    rc = SqlDeleteTeacher_Incoming(errors, names::IncomingStandardsMN, key, sent.size());
  }
  if (SqlSucceeded(rc)) rc = writing.commit(errors);
  if (!SqlSucceededOrTold(rc, errors, failure)) return Posted::Failed;
  leftOut.insert(leftOut.end(), leftOutNow.begin(), leftOutNow.end());
  return Posted::Yes;
}
