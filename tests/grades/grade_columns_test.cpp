#include "grades/vocabulary/grade_columns.h"

#include <gtest/gtest.h>

#include <string>

namespace {
std::string Text(const std::vector<HeadedColumn>& columns) {
  static constexpr const char* names[] = {"1", "2", "", "", "3", "exam", "term", "year"};
  std::string text;
  for (const auto& [column, heading] : columns)
    text += (text.empty() ? "" : ", ") + std::string(names[static_cast<int>(column)]) + " " +
            TermNames[static_cast<std::size_t>(heading)];
  return text;
}
}  // namespace

TEST(GradeColumns, FollowTheTermAndTheGradingOfTheCourse) {
  using Course = NewCoursesStruct;
  const Course all{.IsTermExam = true,
                   .IsYearSem1Gr = true,
                   .IsTermGrade = true,
                   .IsSubTerm1Gr = true,
                   .IsSubTerm3Gr = true,
                   .CourseTermType = 1};
  Course trimesters = all;
  trimesters.CourseTermType = Term::YrTri;
  Course semester = all;
  semester.CourseTermType = Term::Sem1;
  semester.IsSubTerm3Gr = semester.IsTermExam = false;
  const Course yearGrade{.IsYearSem1Gr = true, .CourseTermType = 1}, plain;
  const struct {
    TermType section;
    const Course& course;
    const char *held, *typed, *listed;
  } cases[] = {
      {Term::None, all, "", "", ""},
      {Term::Year, all, "", "", ""},
      {Term::YrTri, all, "", "", ""},
      {Term::Sem1, all, "term Sem 1, 1 Hex 1, 2 Hex 2, 3 Hex 3", "1 Hex 1, 2 Hex 2, 3 Hex 3",
       "1 Hex 1, 2 Hex 2, 3 Hex 3, term Sem 1"},
      {Term::Sem2, all, "year Year, term Sem 2, 1 Hex 4, 2 Hex 5, 3 Hex 6, exam Year Exam",
       "1 Hex 4, 2 Hex 5, 3 Hex 6, exam Year Exam", "1 Hex 4, 2 Hex 5, 3 Hex 6, term Sem 2, exam Year Exam, year Year"},
      {Term::Tri3, trimesters, "year Year, term Tri 3, 1 Hex 5, 2 Hex 6, exam Year Exam",
       "1 Hex 5, 2 Hex 6, exam Year Exam", "1 Hex 5, 2 Hex 6, term Tri 3, exam Year Exam, year Year"},
      {Term::Sem1, semester, "term Sem 1, 1 Qtr 1, 2 Qtr 2", "1 Qtr 1, 2 Qtr 2, exam Sem 1 Exam",
       "1 Qtr 1, 2 Qtr 2, exam Sem 1 Exam, term Sem 1"},
      {Term::Sem2, yearGrade, "year Year", "year Year, exam Year Exam", "exam Year Exam, year Year"},
      {Term::Sem1, plain, "", "exam Sem 1 Exam", "exam Sem 1 Exam"},
      {Term::Qtr3, plain, "term Qtr 3", "term Qtr 3, exam Qtr 3 Exam", "exam Qtr 3 Exam, term Qtr 3"},
      {Term::Hex6, all, "term Hex 6, exam Hex 6 Exam", "term Hex 6, exam Hex 6 Exam", "exam Hex 6 Exam, term Hex 6"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(TermNames[static_cast<std::size_t>(c.section)]);
    EXPECT_EQ(Text(GradeColumnsForTermType(c.section, c.course)), c.held);
    EXPECT_EQ(Text(GradeColumnsForCourse(c.section, c.course)), c.typed);
    EXPECT_EQ(Text(GradeColumnsForClassList(c.section, c.course)), c.listed);
  }
  // A semester section of a trimester course gets no year grade.
  EXPECT_EQ(Text(GradeColumnsForTermType(Term::Sem2, trimesters)),
            "term Sem 2, 1 Hex 4, 2 Hex 5, 3 Hex 6, exam Sem 2 Exam");
}

TEST(GradeColumns, NameThePlaceOfAGrade) {
  GradeSet grades{.subTerm = {11, 12, 13, 14}, .exam = 15, .term = 16, .year = 17};
  for (int column = 0, n = 0; column < 8; ++column)
    if (column != 2 && column != 3) {
      static constexpr int expected[] = {11, 12, 13, 15, 16, 17};
      EXPECT_EQ(gradeIn(std::as_const(grades), static_cast<GradeColumn>(column)), expected[n++]);
    }
  gradeIn(grades, GradeColumn::SubTerm3) = 99;
  EXPECT_EQ(grades.subTerm[2], 99);
}
