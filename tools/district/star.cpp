// Minnesota: the courses' STAR and Carl Perkins codes, and the teachers' October assignments. The codes are in the
// state's lists, but are only examples: the state may give these courses others.
#include <algorithm>

#include "sample.h"
#include "session/course_table.h"
#include "sql/tables/Sql_SysInfo.h"
#include "staff/star/staff_fields.h"
#include "state/minnesota/course_codes/course_codes.h"
#include "state/minnesota/star/star_import.h"

namespace {
struct CareerCourse {
  std::string_view name;
  int program, course;
};
constexpr CareerCourse careerCourses[] = {{"FOODS I", 90101, 61},     {"CHILD DEVELOP", 90101, 31},
                                          {"ACCOUNTING", 140710, 1},  {"COMPUTER APPS", 140710, 15},
                                          {"WOODWORKING", 171000, 1}, {"WELDING", 171710, 1}};

struct Codes {
  StarCodeTable star{};
  PerkinsCodeTable perkins{};
};

Codes codesOf(const School& school, const std::vector<NewCoursesStruct>& courses) {
  Codes codes;
  constexpr int elementary = 180100, secondary = 990099, lastElementaryCourse = 100;
  for (int number = 1; number < CourseCount; ++number) {
    const std::string_view name = courses[number].CourseName;
    if (Str_Trim(name).empty()) continue;
    codes.star[number] = school.lowest < 6 && number <= lastElementaryCourse ? elementary : secondary;
    const auto career = std::ranges::find(careerCourses, name, &CareerCourse::name);
    if (career == std::end(careerCourses)) continue;
    codes.star[number] = career->program;
    codes.perkins[number] = MakePerkinsCode(career->program, career->course);
  }
  return codes;
}

template <class Table>
bool store(Sample& sample, const School& school, TableName& table, Rc (*write)(SqlErrorList&, const Table&),
           const Table& codes) {
  const TableName::Switch ofBuilding(table, MakeYearBuildingTableName(table.base(), sample.order.year, school.number));
  return SqlSucceeded(TableOf(table)->create(sample.errors)) && SqlSucceeded(write(sample.errors, codes));
}

bool addStar(Sample& sample) {
  if (sample.order.state != Minnesota) return true;
  SqlErrorList& errors = sample.errors;
  std::vector<LicensedStaffRec> people;
  if (!SqlSucceeded(LicensedStaffRec::table().all(errors, {}, people))) return false;
  std::vector<StaffAssignmentRec> assignments;
  for (const School& school : sample.schools) {
    RegisterSysInfoTables(school.number, sample.order.year);
    RegisterBuildingTables(school.number, sample.order.year);
    TeacherRoomTables teachers;
    std::vector<NewCoursesStruct> courses(CourseCount);
    if (!SqlSucceeded(SqlLoadAll_SysInfo_Teachers(errors, teachers, false)) ||
        !SqlSucceeded(SqlFetchNames_Courses(errors, courses)))
      return false;
    const Codes codes = codesOf(school, courses);
    if (!store(sample, school, names::StarCodes, SqlWriteAll_StarCodes, codes.star) ||
        !store(sample, school, names::PerkinsCodes, SqlWriteAll_PerkinsCodes, codes.perkins))
      return false;
    for (const CourseBlock& block : sample.courses[school.number].blocks) {
      for (const CourseClass& taught : block.classes) {
        const int folder = Num_FromText(teachers.TeacherDemographics[taught.teacher].FileFolder);
        const auto person = std::ranges::find(people, folder, &LicensedStaffRec::FileFolderNum);
        if (person == people.end() || taught.members == 0) continue;
        StaffAssignmentRec assignment = staff::NewAssignment(person->Index);
        assignment.Index = static_cast<std::int16_t>(assignments.size());
        assignment.SchoolNumber = static_cast<std::int16_t>(Num_FromText(school.stateNumber));
        assignment.FromCourseNum = taught.sections[0].course;
        assignment.FromPeriodNum = static_cast<std::int16_t>(taught.period);
        assignment.AssignCode = codes.star[assignment.FromCourseNum];
        assignment.GradeLevel = static_cast<std::int8_t>(star::StarGradeLevel(block.lowest, block.highest));
        assignment.PeriodsPerWeek = 5;
        assignment.PeriodLength = 50;
        assignment.NumberOfPupils = static_cast<std::int16_t>(taught.members);
        assignments.push_back(assignment);
      }
    }
  }
  return SqlSucceeded(StaffAssignmentRec::table().replace(errors, {}, assignments));
}
}  // namespace

const SampleStep step{"star", {"staff", "schedules"}, addStar};
