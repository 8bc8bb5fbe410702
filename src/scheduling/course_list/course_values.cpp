#include "scheduling/course_list/course_values.h"

#include "session/codes/iowa_codes.h"
#include "session/codes/minnesota_codes.h"
#include "session/codes/state_course_codes.h"
#include "session/codes/test_codes.h"

namespace scheduling {
std::vector<DirectoryRow> directoryOf(CourseOrder order, FixedText<15> NewCoursesStruct::*name) {
  std::vector<DirectoryRow> courses;
  for (const int course : BuildCourseSortIndex(order)) courses.push_back({course, (allCourses[course].*name).str()});
  return courses;
}

std::vector<DirectoryRow> offeredCourses(std::vector<DirectoryRow> courses) {
  std::erase_if(courses, [](const DirectoryRow& row) { return row.record().CourseTermType == Term::None; });
  return courses;
}

bool isScheduled(const DirectoryRow& row) {
  return GetSectionTerm(row.course, row.section) && GetSectionPeriod(row.course, row.section);
}

std::vector<DirectoryRow> sectionsOf(const DirectoryRow& course) {
  std::vector<DirectoryRow> sections;
  for (const int section : ListSectionsInUseSorted(course.course))
    sections.push_back({course.course, course.name, section});
  return sections;
}

namespace values {
std::string number(const DirectoryRow& row) { return std::to_string(row.course); }
std::string name(const DirectoryRow& row) { return row.name; }
std::string weight(const DirectoryRow& row) { return Fmt("%.3f", row.record().Weight); }
std::string termFamily(const DirectoryRow& row) { return GetTermFamilyName(row.record().CourseTermType); }
std::string collegeCredit(const DirectoryRow& row) { return Num_DecimalText(row.record().CollegeCreditEarned, 3); }
std::string term(const DirectoryRow& row) { return TermNames[GetSectionTerm(row.course, row.section).value_or(0)]; }

std::string perkinsTest(const DirectoryRow& row) {
  const int test = row.record().PerkinsTechnicalSkillsAssessments;
  std::string testName = "Not Applicable";
  if (test > 0) GetTestNameOfCode(CourseTestCode().text(test), testName);
  return testName;
}

std::string origination(const DirectoryRow& row) {
  return CourseOrigination_IA().desc(ClampCourseOriginationIndex(row.record().CourseType));
}
std::string originationCode(const DirectoryRow& row) {
  return CourseOrigination_IA().text(ClampCourseOriginationIndex(row.record().CourseType));
}

DirectoryValue sequence(std::uint8_t NewCoursesStruct::*member) {
  return [=](const DirectoryRow& row) { return std::to_string(ClampCourseSequence(row.record().*member)); };
}
DirectoryValue ofSection(std::string (*format)(int course, int section)) {
  return [=](const DirectoryRow& row) { return format(row.course, row.section); };
}
}  // namespace values
}  // namespace scheduling
