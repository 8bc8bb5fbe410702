#include "state/nebraska/files/nssrs_grades.h"

#include <algorithm>

#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "scheduling/section_texts.h"
#include "session/login.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"

namespace nssrs {
namespace {
constexpr int firstHighSchoolGrade = 9;

// Some districts give percentages.
std::string letterOfNumber(const std::string& name) {
  const bool strict = DistrictNumber == 2106;
  if (!strict && DistrictNumber != 1704 && DistrictNumber != 2196) return "0";
  if (strict && name == "*") return "A";
  const std::pair<int, const char*> lowest[] = {
      {strict ? 94 : 93, "A"}, {strict ? 86 : 85, "B"}, {77, "C"}, {70, "D"}, {1, "F"}};
  for (const auto& [percent, letter] : lowest)
    if (Num_FromText(name) >= percent) return letter;
  return name.starts_with('0') ? "F" : "0";
}

std::string NSSRSGradeLetter_NE(int grade, const NewCoursesStruct& course, int gradeLevel) {
  constexpr int neverInGpa = 13;
  if (gradeLevel < firstHighSchoolGrade) return "0";
  const GradeValueRow& value = GradeValueOf(grade);
  if (GpaStartGrade(course) == neverInGpa) return value.IsCredit ? "P" : "NP";
  const std::string name = Str_TrimTrailing(value.Name);
  if (name.find_first_of("ABCDFP") == 0) return name.substr(0, 1);
  return name == "NP" ? name : letterOfNumber(name);
}

int TermHalfCode_NE(TermType term) {
  constexpr TermType secondHalf[] = {Term::Sem2, Term::Qtr3, Term::Qtr4, Term::Tri3,
                                     Term::Hex4, Term::Hex5, Term::Hex6};
  if (term == Term::Year || term == Term::YrTri) return 3;
  return std::ranges::count(secondHalf, term) ? 2 : 1;
}

bool IsSkippedGrade_NE(int grade, int gradeLevel) {
  const bool incomplete = grade % 100 == 1, withdrawn = Str_TrimTrailing(GradeValueOf(grade).Name) == "W";
  return incomplete || withdrawn || (grade == 0 && gradeLevel >= firstHighSchoolGrade);
}

void addGrades(std::vector<CourseGrade>& rows, const Student& s, const ScheduleSlot& slot) {
  if (!isFiled(slot)) return;
  const NewCoursesStruct& course = allCourses[slot.course];
  const auto term = static_cast<TermType>(GetSectionTerm(slot.course, slot.section).value_or(Term::None));
  if (!course.IsReportCard || term == Term::None) return;
  const CountedColumns columns = countedColumns(Counting::ThroughTerm, Term::Sem2, term, course);
  const int teacher = GetSectionTeacher(slot.course, slot.section).value_or(0);
  for (int n = 0; n < columns.count; ++n) {
    const int grade = gradeIn(slot.first, columns.column[n]);
    if (IsSkippedGrade_NE(grade, s.summary->Grade)) continue;
    rows.push_back({s, CurrentAdminInfo->TeacherDemographics.at(teacher).FileFolder.str(),
                    NSSRSGradeLetter_NE(grade, course, s.summary->Grade), num(TermHalfCode_NE(columns.term[n])),
                    course.ScedCode.str(), Fmt("%03d%02d", slot.course, slot.section),
                    num(course.Sections[slot.section - 1].DualEnrollCredit),
                    FormatInstitutionProviding(slot.course, slot.section)});
  }
}
}  // namespace

std::optional<std::vector<CourseGrade>> BuildRows_StudentGrades_NE(const std::vector<Student>& students) {
  std::vector<CourseGrade> rows;
  const auto addThoseOfBuilding = [&] {
    for (const Student& s : students)
      if (IsActiveStudentInBuilding(*s.summary))
        for (const ScheduleSlot& slot : s.grades->slots) addGrades(rows, s, slot);
  };
  if (!LoadAllTeachersAndRooms() || !withCoursesOfEachBuilding(addThoseOfBuilding)) return {};
  if (!Login_IsOneSchool()) std::ranges::stable_sort(rows, {}, &CourseGrade::slot);
  return rows;
}
}  // namespace nssrs
