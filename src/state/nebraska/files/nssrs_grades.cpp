#include "state/nebraska/files/nssrs_grades.h"

#include <algorithm>
#include <map>

#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "scheduling/section_texts.h"
#include "session/district_rules.h"
#include "staff/teachers_rooms.h"

namespace nssrs {
namespace {
constexpr int firstHighSchoolGrade = 9;

std::string letterOfNumber(const std::string& name) {
  if (!District_GivesPercentages()) return "0";
  const bool strict = District_GivesStrictPercentages();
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
  if (IsWholeYear(term)) return 3;
  return std::ranges::count(secondHalf, term) ? 2 : 1;
}

bool IsSkippedGrade_NE(int grade, int gradeLevel) {
  const bool incomplete = grade % 100 == 1, withdrawn = Str_TrimTrailing(GradeValueOf(grade).Name) == "W";
  return incomplete || withdrawn || (grade == 0 && gradeLevel >= firstHighSchoolGrade);
}

struct Section {
  GradedSection texts = {};
  CountedColumns columns = {};  // none if its grades are not reported
};

Section describe(int number, int section) {
  const NewCoursesStruct& course = allCourses[number];
  const auto term = static_cast<TermType>(GetSectionTerm(number, section).value_or(Term::None));
  if (!course.IsReportCard || term == Term::None) return {};
  const int teacher = GetSectionTeacher(number, section).value_or(0);
  return {{CurrentAdminInfo->TeacherDemographics.at(teacher).FileFolder.str(), course.ScedCode.str(),
           Fmt("%03d%02d", number, section), num(course.Sections[section - 1].DualEnrollCredit),
           FormatInstitutionProviding(number, section)},
          countedColumns(Counting::ThroughTerm, Term::Sem2, term, course)};
}

// They are collected building by building, and written student by student.
class Grades {
 public:
  void collect(const Student& s) {
    for (const ScheduleSlot& slot : s.grades->slots)
      if (isFiled(slot)) collect(s, slot);
  }
  void write(FileWriter& file, const Student& s) {
    for (const CourseGrade& grade : bySlot_[s.slot]) file.add(gradesTemplate, grade);
  }

 private:
  void collect(const Student& s, const ScheduleSlot& slot) {
    const auto [place, isNew] = sections_.try_emplace({s.buildingIndex, slot.course, slot.section});
    if (isNew) place->second = describe(slot.course, slot.section);
    const auto& [texts, columns] = place->second;
    for (int n = 0; n < columns.count; ++n)
      if (const int grade = gradeIn(slot.first, columns.column[n]); !IsSkippedGrade_NE(grade, s.summary->Grade))
        bySlot_[s.slot].push_back({s, texts, NSSRSGradeLetter_NE(grade, allCourses[slot.course], s.summary->Grade),
                                   TermHalfCode_NE(columns.term[n])});
  }

  std::map<std::array<int, 3>, Section> sections_;  // by building, course and section
  std::map<int, std::vector<CourseGrade>> bySlot_;
};
}  // namespace

bool BuildRows_StudentGrades_NE(FileWriter& file, const std::vector<Student>& students) {
  Grades grades;
  const auto collect = [&](const std::vector<Student>& ofBuilding) {
    for (const Student& s : ofBuilding) grades.collect(s);
  };
  if (!LoadAllTeachersAndRooms() || !withCoursesOfEachBuilding(students, collect)) return false;
  for (const Student& s : students) grades.write(file, s);
  return true;
}
}  // namespace nssrs
