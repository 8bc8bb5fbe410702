#include <cstdio>
#include <cstdlib>
#include <map>

#include "bench.h"
#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "session/course_table.h"
#include "session/session.h"
#include "sql/names.h"
#include "sql/tables/Sql_Students.h"

namespace {
struct Student {
  int grade;
  StuSchedGradesRec schedule;
};
struct Building {
  std::vector<NewCoursesStruct> courses;
  std::vector<Student> students;
};

std::vector<Building> readBuildings() {
  SqlErrorList e;
  SchedGradesByStuRefNum schedules;
  std::vector<StudentSummaryRecord> students;
  std::vector<Building> buildings;
  bool read = SqlSucceeded(LoadFileIntoMem_ScheduleGrades(e, schedules)) &&
              SqlSucceeded(LoadAllStudentSummaries(e, students)) && ReadGradeNames();
  for (int n = 1; read && n < BuildingCount; ++n) {
    const std::int32_t number = std::atoi(BuildingTable[static_cast<std::size_t>(n)].NumberText.c_str());
    const TableName::Switch courses(names::Courses, names::Courses.made(CurrentSchoolYear, number));
    const TableName::Switch sections(names::CourseSections, names::CourseSections.made(CurrentSchoolYear, number));
    read = LoadCourseData();
    buildings.push_back({allCourses, {}});
    for (const StudentSummaryRecord& s : students)
      if (s.DbBuildingNumber == number) buildings.back().students.push_back({s.Grade, schedules[s.StuRefNum]});
  }
  if (read) return buildings;
  std::fprintf(stderr, "%s: %s\n", e.text.c_str(), e.message.c_str());
  std::exit(1);
}
}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  static std::vector<Building> buildings;
  cases.push_back({.name = "grades: the GPA of all students",
                   .work =
                       [] {
                         double sum = 0;
                         for (Building& b : buildings) {
                           std::swap(allCourses, b.courses);
                           for (const Student& s : b.students)
                             sum += gpa(s.schedule, Counting::ThroughTerm,
                                        {.asOf = Term::Sem1, .gradeLevel = s.grade, .carriedIn = true})
                                        .gpa;
                           std::swap(allCourses, b.courses);
                         }
                         if (sum == 0) std::fputs("There are no grades in this district.\n", stderr);
                       },
                   .before =
                       [] {
                         if (buildings.empty()) buildings = readBuildings();
                       }});
}

const BenchCases announced{addCases};
