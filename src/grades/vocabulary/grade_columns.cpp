#include "grades/vocabulary/grade_columns.h"

#include <array>

#include "platform/joined.h"
#include "session/course_table.h"

namespace {
template <class Grades>
auto& in(Grades& grades, GradeColumn column) {
  switch (column) {
    case GradeColumn::Exam: return grades.exam;
    case GradeColumn::Term: return grades.term;
    case GradeColumn::Year: return grades.year;
    case GradeColumn::SubTerm2: return grades.subTerm[1];
    case GradeColumn::SubTerm3: return grades.subTerm[2];
    default: return grades.subTerm[0];
  }
}
}  // namespace

std::uint8_t& gradeIn(GradeSet& grades, GradeColumn column) { return in(grades, column); }
std::uint8_t gradeIn(const GradeSet& grades, GradeColumn column) { return in(grades, column); }

std::span<const TermType> subTermsOf(TermType section, const NewCoursesStruct& course) {
  static constexpr std::array quarters = {Term::Qtr1, Term::Qtr2, Term::Qtr3, Term::Qtr4};
  static constexpr std::array sixWeeks = {Term::Hex1, Term::Hex2, Term::Hex3, Term::Hex4, Term::Hex5, Term::Hex6};
  const std::span<const TermType> half(quarters), sixth(sixWeeks);
  switch (section) {
    case Term::Sem1: return course.IsSubTerm3Gr ? sixth.first(3) : half.first(2);
    case Term::Sem2: return course.IsSubTerm3Gr ? sixth.last(3) : half.last(2);
    case Term::Tri1: return sixth.first(2);
    case Term::Tri2: return sixth.subspan(2, 2);
    case Term::Tri3: return sixth.last(2);
    default: return {};
  }
}
GradeColumn subTermColumn(std::size_t n) {
  return n == 0 ? GradeColumn::SubTerm1 : n == 1 ? GradeColumn::SubTerm2 : GradeColumn::SubTerm3;
}

bool isYearLong(TermType section, const NewCoursesStruct& course) {
  return (course.CourseTermType == Term::Year && IsSemester(section)) ||
         (course.CourseTermType == Term::YrTri && IsTrimester(section));
}
bool endsTheYear(TermType section) { return section == Term::Sem2 || section == Term::Tri3; }
bool hasYearGrade(TermType section, const NewCoursesStruct& course) {
  return course.IsYearSem1Gr && isYearLong(section, course) && endsTheYear(section);
}

namespace {
using Columns = std::vector<HeadedColumn>;

struct Grading {  // of a section; empty: it has none
  Columns subTerms, term, exam, year;
};
Grading gradingOf(TermType section, const NewCoursesStruct& course, bool yearLong) {
  if (!IsGradingPeriod(section)) return {};
  const std::span<const TermType> subTerms = subTermsOf(section, course);
  const bool divided = !subTerms.empty(), last = endsTheYear(section);
  const bool onceAYear = divided && yearLong && course.IsYearSem1Gr;
  Grading has;
  if (course.IsSubTerm1Gr)
    for (const TermType term : subTerms) has.subTerms.push_back({subTermColumn(has.subTerms.size()), term});
  if (!divided || course.IsTermGrade) has.term = {{GradeColumn::Term, section}};
  if (!onceAYear || last) has.exam = {{GradeColumn::Exam, ExamTermIndex(onceAYear ? Term::Year : section)}};
  if (onceAYear && last) has.year = {{GradeColumn::Year, Term::Year}};
  return has;
}
}  // namespace

Columns GradeColumnsForTermType(TermType section, const NewCoursesStruct& course) {
  const Grading has = gradingOf(section, course, isYearLong(section, course));
  return Joined<Columns>({has.year, has.term, has.subTerms, course.IsTermExam ? has.exam : Columns{}});
}

Columns GradeColumnsForCourse(TermType section, const NewCoursesStruct& course) {
  const Grading has = gradingOf(section, course, IsYearLongCourse(course));
  return Joined<Columns>({!has.subTerms.empty() ? has.subTerms : !has.term.empty() ? has.term : has.year, has.exam});
}

Columns GradeColumnsForClassList(TermType section, const NewCoursesStruct& course) {
  const Grading has = gradingOf(section, course, IsYearLongCourse(course));
  return has.year.empty() ? Joined<Columns>({has.subTerms, has.exam, has.term})
                          : Joined<Columns>({has.subTerms, has.term, has.exam, has.year});
}

std::optional<std::vector<NewCoursesStruct>> ReadLatestCourses() {
  std::vector<NewCoursesStruct> courses = allCourses;
  const bool isRead = LoadCourseData();
  std::swap(courses, allCourses);  // open windows still use the old ones
  return isRead ? std::optional(std::move(courses)) : std::nullopt;
}

bool GradesHaveMoved(const std::vector<NewCoursesStruct>& latest, int course, int section) {
  if (!SectionInUse(course, section)) return false;
  const auto columns = [&](const std::vector<NewCoursesStruct>& courses) {
    const CourseSectionRec& of = courses[course].Sections[section - 1];
    return GradeColumnsForClassList(of.IsInUse ? of.TermCode : Term::None, courses[course]);
  };
  return columns(latest) != columns(allCourses);
}
