#pragma once
// The courses on a student's report card, and the place of each grade in its line: the same on paper, in files, on
// designed forms and on midterm reports. Load the course table, the teachers, the grade values and the comments first.
#include <array>
#include <span>
#include <string>
#include <vector>

#include "grades/vocabulary/grade_columns.h"

// The three tables of a card in printing order, with the places of their grades:
//                     2   3   4   5   6   7   8   9   10  11  12  13  14
//   Quarters              Q1  Q2  Ex  S1      Q3  Q4  Ex  S2      Ex  Yr
//   Trimesters        H1  H2  Ex  T1  H3  H4  Ex  T2  H5  H6  Ex  T3  Yr
//   SixWeekSemesters  H1  H2  H3  Ex  S1  H4  H5  H6  Ex  S2      Ex  Yr
enum class CardGrid { Quarters, Trimesters, SixWeekSemesters };
constexpr std::array CardGrids = {CardGrid::Quarters, CardGrid::Trimesters, CardGrid::SixWeekSemesters};
constexpr int FirstGradePlace = 2, LastGradePlace = 14;
using TextsByPlace = std::array<std::string, LastGradePlace + 1>;

// The grading period of a column; Term::YrTri for the year's grade. None: an exam, or the course has no such column.
TermType periodOf(const NewCoursesStruct&, TermType section, GradeColumn);
int placeOf(const NewCoursesStruct&, TermType section, GradeColumn);  // 0: the course has no such column

struct CardGrade {
  TermType period;  // none: an exam
  int place;
  std::string name;  // two characters; blanks if not given yet
};

struct CardLine {
  int course = 0;
  CardGrid grid = CardGrid::Quarters;
  std::string teacher, comment;    // of the latest section
  std::array<TermType, 3> term{};  // of the sections: a year's two semesters or three trimesters. None: not taken
  std::vector<CardGrade> grades;   // by section, then sub-terms, exam, term and year

  std::string storedName() const;
  std::string printedName() const;
  TextsByPlace byPlace() const;  // empty where the line has no column
};

// Final: the grades of all periods that have ended by the term, and every exam. Midterm: the midterm grades of the
// periods that end within it.
enum class CardGrades { Final, Midterm };
// In the order of printed schedules. The sections of a year-long course share one line.
std::vector<CardLine> cardLines(const StuSchedGradesRec&, TermType, CardGrades = CardGrades::Final);

std::vector<const CardLine*> linesOfGrid(std::span<const CardLine>, CardGrid);
// The building's own headings for a grid. A trimester grid omits the six-week headings if no line has six weeks.
TextsByPlace cardHeadings(CardGrid, std::span<const CardLine>);
TextsByPlace midtermHeadings(CardGrid, std::span<const CardLine>);
