#include "session/terms.h"

#include <algorithm>

// clang-format off
const std::array<const char*, 36> TermNames = {
    "None", "Year", "Sem 1", "Sem 2", "Qtr 1", "Qtr 2", "Qtr 3", "Qtr 4", "Tri 1", "Tri 2", "Tri 3",
    "Hex 1", "Hex 2", "Hex 3", "Hex 4", "Hex 5", "Hex 6", "YrTri",
    "None", "Year Exam", "Sem 1 Exam", "Sem 2 Exam", "Qtr 1 Exam", "Qtr 2 Exam", "Qtr 3 Exam", "Qtr 4 Exam",
    "Tri 1 Exam", "Tri 2 Exam", "Tri 3 Exam",
    "Hex 1 Exam", "Hex 2 Exam", "Hex 3 Exam", "Hex 4 Exam", "Hex 5 Exam", "Hex 6 Exam", "Year Exam"};
const std::array<const char*, 36> TermShortNames = {
    "  ", "Yr", "S1", "S2", "Q1", "Q2", "Q3", "Q4", "T1", "T2", "T3", "H1", "H2", "H3", "H4", "H5", "H6", "Yr",
    "  ", "Yr Ex", "S1 Ex", "S2 Ex", "Q1 Ex", "Q2 Ex", "Q3 Ex", "Q4 Ex", "T1 Ex", "T2 Ex", "T3 Ex",
    "H1 Ex", "H2 Ex", "H3 Ex", "H4 Ex", "H5 Ex", "H6 Ex", "Yr Ex"};
const std::array<const char*, 36> TermShortNamesLower = {
    "  ", "Yr", "s1", "s2", "Q1", "Q2", "Q3", "Q4", "t1", "t2", "t3", "H1", "H2", "H3", "H4", "H5", "H6", "Yr",
    "  ", "Yr Ex", "s1 Ex", "s2 Ex", "Q1 Ex", "Q2 Ex", "Q3 Ex", "Q4 Ex", "t1 Ex", "t2 Ex", "t3 Ex",
    "H1 Ex", "H2 Ex", "H3 Ex", "H4 Ex", "H5 Ex", "H6 Ex", "Yr Ex"};
// clang-format on

namespace {
struct Span {  // twelfths of the school year, from 1
  int first, last;
};
constexpr Span spans[] = {{0, 0}, {1, 12}, {1, 6}, {7, 12}, {1, 3}, {4, 6}, {7, 9},  {10, 12}, {1, 4},
                          {5, 8}, {9, 12}, {1, 2}, {3, 4},  {5, 6}, {7, 8}, {9, 10}, {11, 12}, {1, 12}};

Span spanOf(TermType term) { return term >= Term::None && term <= Term::YrTri ? spans[term] : Span{}; }

struct Family {
  TermType first, last;  // terms
  const char* name;
  int popupMenu;
};
constexpr Family families[] = {{Term::Sem1, Term::Sem2, "Semester", 828},
                               {Term::Qtr1, Term::Qtr4, "Quarter", 830},
                               {Term::Tri1, Term::Tri3, "Trimester", 829},
                               {Term::Hex1, Term::Hex6, "Hex", 832}};

const Family* familyOf(TermType term) {
  const auto found =
      std::ranges::find_if(families, [term](const Family& f) { return term >= f.first && term <= f.last; });
  return found == std::end(families) ? nullptr : found;
}

const Family* termsOfCourse(TermType family) {  // as a course names it
  const TermType first = family == Term::Year ? Term::Sem1 : family == Term::YrTri ? Term::Tri1 : family;
  const Family* terms = familyOf(first);
  return terms && terms->first == first ? terms : nullptr;
}
}  // namespace

TermType GradingPeriodToTermType(int markingSystem, int period) {
  static constexpr TermType families[] = {Term::None, Term::Qtr1, Term::Sem1, Term::Tri1, Term::Hex1};
  if (markingSystem < 1 || markingSystem > 4) return Term::None;
  if (markingSystem == 2 && period == 3) return Term::Year;
  return TermOfFamily(families[markingSystem], period - 1);
}

bool IsGradingPeriod(TermType term) { return term >= Term::Sem1 && term <= Term::Hex6; }

std::uint16_t TermMask(TermType term) {
  const auto [first, last] = spanOf(term);
  return first ? static_cast<std::uint16_t>((0xFFFF >> (first - 1)) & (0xFFFF << (16 - last))) : std::uint16_t{0};
}

bool TermEndsBy(TermType end, TermType term) {
  const int last = spanOf(term).last;
  return last != 0 && last <= spanOf(end).last;
}
bool TermEndsWithin(TermType within, TermType term) {
  return TermEndsBy(within, term) && spanOf(term).last >= spanOf(within).first;
}
bool TermsOverlap(TermType chosen, TermType section) {
  if (chosen == Term::Year) return true;
  return IsGradingPeriod(chosen) && IsGradingPeriod(section) && (TermMask(chosen) & TermMask(section)) != 0;
}

bool TermInTimeFrame(int frame, TermType term) {
  static constexpr int begins[] = {0, 0, 7, 5, 9};
  return !IsGradingPeriod(term) || frame < 1 || frame > 4 || spanOf(term).first >= begins[frame];
}
int TermSortRank_ByQuarter(TermType term) { return IsGradingPeriod(term) ? (spanOf(term).first - 1) / 3 : 3; }
int TermSortRank_ByTrimester(TermType term) { return IsGradingPeriod(term) ? (spanOf(term).first - 1) / 4 : 2; }

const char* GetTermFamilyName(TermType term) {
  const Family* family = familyOf(term);
  return family ? family->name : IsWholeYear(term) ? "Year" : "none";
}
int TermFamilyPeriodCount(TermType family) {
  const Family* terms = termsOfCourse(family);
  return terms ? terms->last - terms->first + 1 : 0;
}
TermType TermOfFamily(TermType family, int ordinal) {
  return ordinal >= 0 && ordinal < TermFamilyPeriodCount(family)
             ? static_cast<TermType>(termsOfCourse(family)->first + ordinal)
             : Term::None;
}
int TermOrdinalInFamily(TermType term) {
  const Family* family = familyOf(term);
  return family ? term - family->first : 0;
}
std::string TermShortText(TermType family, TermType section) {
  const Family* terms = termsOfCourse(family);
  const std::string year = IsWholeYear(family) ? "Yr " : "";
  if (section == Term::None) return terms ? year + TermShortNames[terms->first][0] + "-" : "??";
  // Some old year-long courses have whole-year sections. They count as the last term.
  if (!year.empty() && (section < terms->first || section > terms->last)) section = terms->last;
  return section > Term::None && section <= Term::YrTri ? year + TermShortNames[section] : "??";
}

TermChoice DefaultTermChoice(int markingSystem, int period) {
  switch (markingSystem) {
    case 1: return {1, period <= 2 ? 1 : 2};
    case 2: return {1, period};
    case 3: return {2, period};
    default: return {2, (period + 1) / 2};
  }
}
TermType TermChoiceToTermType(TermChoice choice) {
  return GradingPeriodToTermType(choice.structure == 1 ? 2 : 3, choice.term);
}
