#pragma once
// The terms of a school year: their names, the part of the year that each covers, and what follows from it.
#include <array>
#include <cstdint>
#include <string>

// As sections, schedules and grades store it.
using TermType = std::int16_t;
struct Term {
  static constexpr TermType None = 0, Year = 1, Sem1 = 2, Sem2 = 3, Qtr1 = 4, Qtr2 = 5, Qtr3 = 6, Qtr4 = 7, Tri1 = 8,
                            Tri2 = 9, Tri3 = 10, Hex1 = 11, Hex2 = 12, Hex3 = 13, Hex4 = 14, Hex5 = 15, Hex6 = 16,
                            YrTri = 17;  // the whole year, graded by trimesters
};

// "Sem 1", "S1" and "s1"; the last is for a section of a year-long course.
extern const std::array<const char*, 36> TermNames, TermShortNames, TermShortNamesLower;
constexpr int ExamTermIndex(TermType term) {  // index of the term's exam in these names
  return term >= Term::None && term <= Term::YrTri ? term + 18 : 0;
}

// Marking systems: 1 quarters, 2 semesters (their third period is the whole year), 3 trimesters, 4 six weeks.
TermType GradingPeriodToTermType(int markingSystem, int period);  // none: the system has no such period

bool IsGradingPeriod(TermType);  // a part of the year: neither the whole year nor an exam
constexpr bool IsWholeYear(TermType term) { return term == Term::Year || term == Term::YrTri; }
constexpr bool IsSemester(TermType term) { return term == Term::Sem1 || term == Term::Sem2; }
constexpr bool IsQuarter(TermType term) { return term >= Term::Qtr1 && term <= Term::Qtr4; }
constexpr bool IsTrimester(TermType term) { return term >= Term::Tri1 && term <= Term::Tri3; }
constexpr bool IsSixWeeks(TermType term) { return term >= Term::Hex1 && term <= Term::Hex6; }
std::uint16_t TermMask(TermType);  // bit 15 is the first twelfth of the school year, bit 4 the last
bool TermEndsBy(TermType end, TermType);
bool TermEndsWithin(TermType within, TermType);
// Whether a section belongs in a report for the chosen term. Year-long ones belong only when Year is chosen.
bool TermsOverlap(TermType chosen, TermType section);

// What scheduling can still change: 1 the entire year, 2 semester 2, 3 trimesters 2 and 3, 4 trimester 3.
bool TermInTimeFrame(int frame, TermType);
// The quarter or trimester in which a term begins, from 0. Whole-year terms come last.
int TermSortRank_ByQuarter(TermType), TermSortRank_ByTrimester(TermType);

// A course names its terms by the first of their kind: Year, Sem1, Qtr1, Tri1, Hex1 or YrTri. A Year course's sections
// are in semesters, and a YrTri course's are in trimesters.
const char* GetTermFamilyName(TermType);  // "Semester"
int TermFamilyPeriodCount(TermType family);
TermType TermOfFamily(TermType family, int ordinal);           // from 0; none: no such term
int TermOrdinalInFamily(TermType);                             // from 0
std::string TermShortText(TermType family, TermType section);  // "S1"; in a Year course "Yr S1"; "S-": no term yet

// The choice "Semesters" or "Trimesters" with three terms, which many reports offer.
struct TermChoice {
  int structure = 1;  // 1 semesters, 2 trimesters
  int term = 1;       // the third of the semesters is the whole year
  bool operator==(const TermChoice&) const = default;
};
TermChoice DefaultTermChoice(int markingSystem, int period);
TermType TermChoiceToTermType(TermChoice);
