#include "sql/tables/last_year.h"

#include <functional>

#include "sql/other_tables.h"

namespace {
using Read = std::function<Rc(SqlErrorList&)>;

bool load(const char* failure, int year, const Read& read, std::int32_t building = 0,
          Connection& connection = SqlSecondConnection) {
  SqlErrorList e;
  Rc rc = 0;
  {
    const OtherTables lastYear(year - 1, building, connection);
    rc = read(e);
  }
  return SqlSucceededOrTold(rc, e, failure);
}
}  // namespace

bool InMem_InitLastYearStudentsMem(int year, std::vector<StudentSummaryRecord>& students) {
  return load("An error occurred reading last year's Student records.", year,
              [&](auto& e) { return LoadAllStudentSummaries(e, students); });
}

bool InMem_InitLastYearGeneralStudentMem(int year, std::vector<GeneralStudentRow>& students) {
  return load("An error occurred reading last year's Student records.", year,
              [&](auto& e) { return LoadFileIntoMem_GeneralStudent(e, students); });
}

bool InMem_InitLastYearMarssMem(int year, ByStuRefNum<MarssStatusLine>& students) {
  return load("An error occurred reading last year's Student Marss records.", year,
              [&](auto& e) { return LoadFileIntoMem_Marss(e, students); });
}

bool InMem_InitLastYearEnrollHistMem(int year, ByStuRefNum<EnrollmentHistoryRecord>& students) {
  return load("An error occurred reading last year's Student Enrollment History records.", year,
              [&](auto& e) { return SqlFetchAll_EnrollmentHistoryV3(e, students); });
}

bool InMem_InitLastYearStudentLunchMem(int year, std::unordered_map<std::uint32_t, StudentLunchRecord>& students) {
  return load("An error occurred reading last year's Student Lunch records.", year,
              [&](auto& e) { return SqlFetchAll_StudentLunch(e, students); });
}

bool InMem_InitLastYearLunchTransMem(int year, std::vector<LunchRow>& rows, LunchRows which) {
  return load("An error occurred reading last year's Student Lunch Transaction records.", year,
              [&](auto& e) { return SqlFetchAll_StudentLunchTrans(e, rows, which); });
}

bool InMem_InitLastYearFamilyLunchMem(int year, std::vector<FamilyLunchAccount>& families) {
  return load("An error occurred reading last year's Family Lunch records.", year,
              [&](auto& e) { return SqlFetchAll_ContactLunch(e, families); });
}

bool InMem_InitLastYearCoursesMem(int year, std::int32_t building, std::vector<NewCoursesStruct>& courses) {
  std::vector<NewCoursesStruct> all(600);
  if (!load(
          "An error occurred reading last year's Course records.", year,
          [&](auto& e) { return SqlFetchAll_Courses(e, all); }, building, SqlDefaultConnection) ||
      !load(
          "An error occurred reading last year's Course Section records.", year,
          [&](auto& e) { return SqlFetchAll_CourseSections(e, all); }, building, SqlDefaultConnection))
    return false;
  courses = std::move(all);
  return true;
}
