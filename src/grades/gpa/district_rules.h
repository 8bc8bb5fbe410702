#pragma once
// Classes whose grades some districts value by a scale of their own. `year`: in which the school year begins.

namespace grades {
// Those below grade 10 in the first of three years.
constexpr bool classSince(int firstYear, int grade, int year) {
  return year >= firstYear && year <= firstYear + 2 && grade < 10 + year - firstYear;
}
}  // namespace grades

constexpr bool CohortRule_Dist1495(int grade, int year) { return grades::classSince(2006, grade, year); }
constexpr bool CohortRule_Dist1674(int grade, int year) { return grades::classSince(2007, grade, year); }
constexpr bool CohortRule_Dist1784(int grade, int year) { return grades::classSince(2005, grade, year); }
constexpr bool CohortRule_Dist1789(int grade, int year) { return grades::classSince(2006, grade, year); }
constexpr bool CohortRule_Dist1928(int grade, int year) { return grades::classSince(2004, grade, year); }
constexpr bool CohortRule_Dist2046(int grade, int year) { return grades::classSince(2005, grade, year); }
constexpr bool CohortRule_Dist1109(int grade, int year) { return grade == 12 && year == 2013; }

// Transcripts alone ask these, and with a student's status in place of the grade.
constexpr bool CohortRule_Dist1460(int status, int year) { return status == 1 && year <= 2007; }
constexpr bool CohortRule_Dist1773(int status, int year) { return year <= 2004 || (status == 1 && year <= 2006); }
constexpr bool CohortRule_Dist1928b(int status, int year) { return status == 1 && year <= 2010; }
constexpr bool CohortRule_Dist2141(int status, int year) { return status == 9 && year < 2008; }
constexpr bool CohortRule_Dist2474(int status, int year) { return status == 3 && year <= 2008; }
