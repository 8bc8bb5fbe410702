#include "scheduling/grading_schemes.h"

#include <algorithm>
#include <cctype>

#include "platform/draw.h"
#include "session/terms.h"

namespace {
constexpr bool yes = true, no = false;
constexpr GradingScheme oneGrade[] = {{0, yes}};
constexpr GradingScheme ofTrimester[] = {{2, yes}, {2, no}, {0, yes}};
constexpr GradingScheme ofSemester[] = {{2, yes}, {2, no}, {3, yes}, {3, no}, {0, yes}};
constexpr GradingScheme ofYear[] = {{2, yes, yes}, {2, yes, no}, {2, no, yes}, {2, no, no},
                                    {3, yes, yes}, {3, yes, no}, {3, no, yes}, {3, no, no},
                                    {0, yes, yes}, {0, yes, no}, {0, no, yes}};
constexpr GradingScheme ofYearByTrimesters[] = {{2, yes, yes}, {2, yes, no}, {2, no, yes}, {2, no, no},
                                                {0, yes, yes}, {0, yes, no}, {0, no, yes}};

struct Family {
  std::span<const GradingScheme> schemes;
  RequiredGrade::Kind term = RequiredGrade::Semester;
  int terms = 1;  // shown side by side
  int examColumn = 3, columnsOfATerm = 6;
};
Family familyOf(const NewCoursesStruct& course) {
  const TermType type = course.CourseTermType;
  if (type == Term::None || type > Term::YrTri) return {};
  if (type == Term::Year) return {ofYear, RequiredGrade::Semester, 2};
  if (type == Term::YrTri) return {ofYearByTrimesters, RequiredGrade::Trimester, 3, 2, 4};
  if (type <= Term::Sem2) return {ofSemester, RequiredGrade::Semester};
  if (type <= Term::Qtr4) return {oneGrade, RequiredGrade::Quarter};
  if (type <= Term::Tri3) return {ofTrimester, RequiredGrade::Trimester};
  return {oneGrade, RequiredGrade::Hex};
}

constexpr int YearExamColumn = 12, YearColumn = 13, CharactersOfAColumn = 3, PatternLength = 50;
constexpr const char* marks[] = {"Hx", "Qr", "Tr", "Sm", "Yr", "Ex"};  // by kind
}  // namespace

std::span<const GradingScheme> RequiredGradesPatterns(const NewCoursesStruct& course) {
  return familyOf(course).schemes;
}

int GradingSchemeOf(const NewCoursesStruct& course) {
  const Family family = familyOf(course);
  const auto found = std::ranges::find_if(family.schemes, [&](const GradingScheme& s) {
    return course.IsSubTerm1Gr == (s.subTerms >= 1) && course.IsSubTerm2Gr == (s.subTerms >= 2) &&
           course.IsSubTerm3Gr == (s.subTerms >= 3) && course.IsTermGrade == s.term &&
           (family.terms == 1 || course.IsYearSem1Gr == s.year);
  });
  return found == family.schemes.end() ? -1 : static_cast<int>(found - family.schemes.begin());
}

void SetGradingScheme(NewCoursesStruct& course, const GradingScheme& scheme) {
  course.IsSubTerm1Gr = scheme.subTerms >= 1;
  course.IsSubTerm2Gr = scheme.subTerms >= 2;
  course.IsSubTerm3Gr = scheme.subTerms >= 3;
  course.IsTermGrade = scheme.term;
  course.IsYearSem1Gr = scheme.year;
}

std::vector<RequiredGrade> RequiredGrades(const NewCoursesStruct& course) {
  const Family family = familyOf(course);
  if (family.schemes.empty()) return {};
  const GradingScheme& scheme = family.schemes[std::max(GradingSchemeOf(course), 0)];
  const bool inQuarters = family.term == RequiredGrade::Semester && scheme.subTerms == 2;
  std::vector<RequiredGrade> grades;
  for (int term = 0; term < family.terms; ++term) {
    const int first = term * family.columnsOfATerm;
    for (int n = 0; n < scheme.subTerms; ++n)
      grades.push_back(
          {inQuarters ? RequiredGrade::Quarter : RequiredGrade::Hex, first + n, !scheme.term && !scheme.year});
    if (course.IsTermExam && !scheme.year) grades.push_back({RequiredGrade::Exam, first + family.examColumn, false});
    if (scheme.term) grades.push_back({family.term, first + family.examColumn + 1, !scheme.year});
  }
  if (scheme.year && course.IsTermExam) grades.push_back({RequiredGrade::Exam, YearExamColumn, false});
  if (scheme.year) grades.push_back({RequiredGrade::Year, YearColumn, true});
  return grades;
}

std::string FormatRequiredGradesPattern(const NewCoursesStruct& course) {
  std::string text(PatternLength, ' ');
  for (const RequiredGrade& grade : RequiredGrades(course)) {
    std::string mark = marks[grade.kind];
    mark[0] = static_cast<char>(std::tolower(mark[0]));
    text.replace(grade.column * CharactersOfAColumn, mark.size(), grade.carriesCredit ? Str_UpperCopy(mark) : mark);
  }
  return text;
}
