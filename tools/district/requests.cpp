// Work for the high school's scheduler: courses with prerequisites, and some students who still need second-semester
// classes. A few of them have asked for one course too many.
#include <algorithm>

#include "sample.h"
#include "scheduling/prerequisites/definitions.h"
#include "scheduling/schedule_slots.h"
#include "sql/names.h"
#include "sql/tables/Sql_DefinitionTexts.h"
#include "sql/tables/Sql_ScheduleChanges.h"

namespace {
constexpr int Freshman = 9, WaitingEvery = 20;

constexpr struct {
  const char *course, *after;
  int fewestYears, mostYears;  // before the open one
} sequences[] = {{"ALGEBRA II", "GEOMETRY", 1, 2},     {"PRECALCULUS", "ALGEBRA II", 1, 2},
                 {"AP CALCULUS", "PRECALCULUS", 1, 1}, {"AP CALCULUS", "ALGEBRA II", 1, 3},
                 {"CHEMISTRY", "BIOLOGY", 1, 2},       {"SPANISH II", "SPANISH I", 1, 2},
                 {"SPANISH III", "SPANISH II", 1, 2},  {"CERAMICS", "DRAWING", 0, 3}};

int courseNamed(std::string_view name) {  // 0: this school has none
  const auto found =
      std::ranges::find_if(allCourses, [&](const NewCoursesStruct& course) { return course.CourseName == name; });
  return found == allCourses.end() ? 0 : static_cast<int>(found - allCourses.begin());
}

PrerequisiteSet prerequisites() {
  PrerequisiteSet groups;
  for (const auto& [course, after, fewestYears, mostYears] : sequences) {
    if (courseNamed(course) == 0 || courseNamed(after) == 0) continue;
    groups.push_back({courseNamed(course)});
    for (int years = mostYears; years >= fewestYears; --years)
      groups.back().entries.push_back({courseNamed(after), OpenTranscriptYear() - years});
  }
  return groups;
}

std::vector<StudentSlots> waitingStudents(const Sample& sample, const School& school,
                                          SchedGradesByStuRefNum& schedules) {
  std::vector<StudentSlots> waiting;
  for (int count = 0; const int number : Sample_StudentsOf(sample, school)) {
    const StudentsRow& student = sample.students[number];
    if (student.Grade < Freshman || !student.IsMember || ++count % WaitingEvery != 0) continue;
    waiting.push_back({student.StuRefNum, FilledSlots(schedules[student.StuRefNum])});
    for (ScheduleSlot& slot : waiting.back().slots)
      if (GetSectionTermCode(slot.course, slot.section) == Term::Sem2) slot.section = 0;
    const auto choir = static_cast<std::int16_t>(courseNamed("CHOIR"));
    if (waiting.size() % 3 == 1 && choir != 0 && !HasCourse(schedules[student.StuRefNum], choir))
      waiting.back().slots.push_back({choir});
  }
  return waiting;
}
}  // namespace

static bool addRequests(Sample& sample) {
  SqlErrorList& e = sample.errors;
  SchedGradesByStuRefNum schedules;
  if (!SqlSucceeded(LoadFileIntoMem_ScheduleGrades(e, schedules))) return false;
  for (const School& school : sample.schools) {
    if (school.highest < Freshman) continue;
    RegisterBuildingTables(school.number, sample.order.year);
    if (!LoadCourseData() || !SqlSucceeded(SqlUpdate_Prerequisites(e, PrerequisitesText(prerequisites()))) ||
        !SqlSucceeded(SqlReplaceStudents_ScheduleGrades(e, waitingStudents(sample, school, schedules))))
      return false;
  }
  return true;
}

const SampleStep step{"requests", {"transcripts"}, addRequests};
