#include "session/terms.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

namespace {
constexpr const char* any = "none Year S1 S2 Q1 Q2 Q3 Q4 T1 T2 T3 H1 H2 H3 H4 H5 H6 YrTri";
constexpr const char* all = any + 5;

// The terms for which the rule holds, as "S1 Q1 ...".
std::string Terms(const auto& rule) {
  std::string names;
  for (TermType t = Term::None; t <= Term::YrTri; ++t)
    if (rule(t))
      names +=
          (names.empty() ? "" : " ") + std::string(t == Term::None    ? "none"
                                                   : t == Term::Year  ? "Year"
                                                   : t == Term::YrTri ? "YrTri"
                                                                      : TermShortNames[static_cast<std::size_t>(t)]);
  return names;
}
}  // namespace

TEST(Terms, AreNamed) {
  EXPECT_STREQ(TermNames[Term::YrTri], "YrTri");
  EXPECT_STREQ(TermShortNames[Term::YrTri], "Yr");
  EXPECT_STREQ(TermShortNamesLower[Term::Sem2], "s2");
  EXPECT_STREQ(TermNames[ExamTermIndex(Term::Hex6)], "Hex 6 Exam");
  EXPECT_STREQ(TermShortNames[ExamTermIndex(Term::YrTri)], "Yr Ex");
  EXPECT_STREQ(TermShortNamesLower[ExamTermIndex(Term::Tri1)], "t1 Ex");
  EXPECT_EQ(ExamTermIndex(18), 0);
}

TEST(Terms, OfGradingPeriods) {
  const struct {
    int system;
    std::vector<TermType> terms;
  } cases[] = {{1, {4, 5, 6, 7, 0}}, {2, {2, 3, 1, 0}}, {3, {8, 9, 10, 0}}, {4, {11, 12, 13, 14, 15, 16, 0}}, {5, {0}}};
  for (const auto& [system, terms] : cases)
    for (int period = 1; const TermType term : terms) EXPECT_EQ(GradingPeriodToTermType(system, period++), term);
  EXPECT_EQ(GradingPeriodToTermType(1, 0), Term::None);
}

TEST(Terms, LieInTheSchoolYear) {
  const std::uint16_t masks[] = {0,      0xFFF0, 0xFC00, 0x03F0, 0xE000, 0x1C00, 0x0380, 0x0070, 0xF000,
                                 0x0F00, 0x00F0, 0xC000, 0x3000, 0x0C00, 0x0300, 0x00C0, 0x0030, 0xFFF0};
  for (TermType t = 0; t < 18; ++t) EXPECT_EQ(TermMask(t), masks[t]) << t;
  EXPECT_EQ(TermMask(99), 0);

  const struct {
    TermType chosen;
    const char *by, *within, *overlap;
  } cases[] = {
      {Term::None, "", "", ""},
      {Term::Year, all, all, any},
      {Term::YrTri, all, all, ""},
      {Term::Sem1, "S1 Q1 Q2 T1 H1 H2 H3", "S1 Q1 Q2 T1 H1 H2 H3", "S1 Q1 Q2 T1 T2 H1 H2 H3"},
      {Term::Sem2, all, "Year S2 Q3 Q4 T2 T3 H4 H5 H6 YrTri", "S2 Q3 Q4 T2 T3 H4 H5 H6"},
      {Term::Qtr2, "S1 Q1 Q2 T1 H1 H2 H3", "S1 Q2 T1 H2 H3", "S1 Q2 T1 T2 H2 H3"},
      {Term::Tri2, "S1 Q1 Q2 T1 T2 H1 H2 H3 H4", "S1 Q2 T2 H3 H4", "S1 S2 Q2 Q3 T2 H3 H4"},
      {Term::Hex1, "H1", "H1", "S1 Q1 T1 H1"},
      {Term::Hex5, "S1 Q1 Q2 Q3 T1 T2 H1 H2 H3 H4 H5", "Q3 H5", "S2 Q3 Q4 T3 H5"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Terms([&](TermType t) { return TermEndsBy(c.chosen, t); }), c.by) << c.chosen;
    EXPECT_EQ(Terms([&](TermType t) { return TermEndsWithin(c.chosen, t); }), c.within) << c.chosen;
    EXPECT_EQ(Terms([&](TermType t) { return TermsOverlap(c.chosen, t); }), c.overlap) << c.chosen;
  }
}

TEST(Terms, MayStillBeScheduled) {
  const std::string whole = "none Year ";
  EXPECT_EQ(Terms([](TermType t) { return TermInTimeFrame(1, t); }), any);
  EXPECT_EQ(Terms([](TermType t) { return TermInTimeFrame(2, t); }), whole + "S2 Q3 Q4 T3 H4 H5 H6 YrTri");
  EXPECT_EQ(Terms([](TermType t) { return TermInTimeFrame(3, t); }), whole + "S2 Q3 Q4 T2 T3 H3 H4 H5 H6 YrTri");
  EXPECT_EQ(Terms([](TermType t) { return TermInTimeFrame(4, t); }), whole + "Q4 T3 H5 H6 YrTri");
  const std::string quarters = "330201230120012233", trimesters = "220100120120011222";
  for (TermType t = 0; t < 18; ++t) {
    EXPECT_EQ(TermSortRank_ByQuarter(t), quarters[static_cast<std::size_t>(t)] - '0') << t;
    EXPECT_EQ(TermSortRank_ByTrimester(t), trimesters[static_cast<std::size_t>(t)] - '0') << t;
  }
}

TEST(Terms, OfACourse) {
  const struct {
    TermType family;
    const char* name;
    std::vector<TermType> terms;
  } cases[] = {{0, "none", {}},
               {1, "Year", {2, 3}},
               {2, "Semester", {2, 3}},
               {4, "Quarter", {4, 5, 6, 7}},
               {8, "Trimester", {8, 9, 10}},
               {11, "Hex", {11, 12, 13, 14, 15, 16}},
               {17, "Year", {8, 9, 10}}};
  for (const auto& [family, name, terms] : cases) {
    EXPECT_STREQ(GetTermFamilyName(family), name);
    EXPECT_EQ(TermFamilyPeriodCount(family), static_cast<int>(terms.size())) << family;
    EXPECT_EQ(TermOfFamily(family, -1), Term::None);
    EXPECT_EQ(TermOfFamily(family, static_cast<int>(terms.size())), Term::None);
    for (int n = 0; const TermType term : terms) {
      EXPECT_EQ(TermOfFamily(family, n), term);
      EXPECT_EQ(TermOrdinalInFamily(term), n++);
    }
  }
}

TEST(Terms, ChosenForReports) {
  const struct {
    int system, period;
    TermChoice choice;
    TermType term;
  } cases[] = {{1, 2, {1, 1}, Term::Sem1}, {1, 3, {1, 2}, Term::Sem2}, {2, 3, {1, 3}, Term::Year},
               {3, 2, {2, 2}, Term::Tri2}, {4, 4, {2, 2}, Term::Tri2}, {4, 5, {2, 3}, Term::Tri3}};
  for (const auto& c : cases) {
    EXPECT_EQ(DefaultTermChoice(c.system, c.period), c.choice);
    EXPECT_EQ(TermChoiceToTermType(c.choice), c.term);
  }
}
