#include "session/codes/test_codes.h"

#include <gtest/gtest.h>

#include <set>

#include "session/codes/test_score_names.h"
#include "session/preferences.h"

namespace {
struct TestCodesTest : testing::Test {
  void SetUp() override { StateSelector = Minnesota; }
  void TearDown() override {
    Preferences.TestCodeSelections = {};
    StateSelector = Minnesota;
  }
};

std::string NameOf(std::string_view code) {
  std::string name = "?";
  GetTestNameOfCode(code, name);
  return name;
}
}  // namespace

TEST_F(TestCodesTest, EveryTestIsFoundListedAndInAFamily) {
  EXPECT_EQ(TestFamilies.size(), 97u);
  EXPECT_EQ(TestCodes.size(), 1772u);
  int family = 0;
  for (const TestCodeEntry& test : TestCodes) {
    EXPECT_EQ(FindTestCode(test.code), &test) << test.code;
    EXPECT_LE(std::string_view(test.name).size(), 120u);
    EXPECT_GE(test.family, family);  // TestCodesOfFamily relies on it
    family = test.family;
    const bool hasOwnCodes = family == 78 || family == 88;
    const char* begin = TestFamilies[static_cast<std::size_t>(family)].code;
    EXPECT_TRUE(hasOwnCodes || std::string_view(test.code).starts_with(begin)) << test.code;
  }
  const auto& order = TestCodeListOrder();
  EXPECT_EQ(std::set<const TestCodeEntry*>(order.begin(), order.end()).size(), 1772u);
  EXPECT_FALSE(std::ranges::count(order, nullptr));
}

TEST_F(TestCodesTest, NamesOfTests) {
  EXPECT_EQ(NameOf("80100214"), "ACT - Combined English/Writing Scaled");
  EXPECT_EQ(NameOf("03300727"), "Iowa Assessments - Reading Comprehension - IPR");
  EXPECT_EQ(NameOf("03302101"), "Iowa Assessments Skill Domain - Reading - Words - %");
  EXPECT_EQ(NameOf("03200750"), "ITBS - Complete Composite - Computation - IPR");
  EXPECT_EQ(NameOf("25001352"), "AVMR - Mult/Div - 5 - recalls/quickly derives many basic facts for * and \xF7");
  EXPECT_EQ(NameOf("99999999"), "?");
  EXPECT_EQ(GetFamilyOfTestCode("99999999"), 2);
  EXPECT_EQ(GetScoreNumberOfTestCode("99990003") + GetScoreNumberOfTestCode("99990011"), 1);
}

TEST_F(TestCodesTest, WorkstationsListWhatTheyUse) {
  EXPECT_TRUE(ListedTestFamilies(true).empty());
  Preferences.TestCodeSelections[3] = {.OnScreen = 1, .Code = "99990001"};
  Preferences.TestCodeSelections[9] = {.OnScreen = 1, .Code = "80100212"};
  Preferences.TestCodeSelections[10] = {.OnTranscript = 1, .Code = "80100211"};
  EXPECT_EQ(ListedTestFamilies(true), (std::vector{3, 49}));
  EXPECT_EQ(TestCodesOfFamily(3, true), (std::vector{FindTestCode("80100212")}));
  EXPECT_EQ(TestCodesOfFamily(3, false).size(), 14u);
  StateSelector = Iowa;
  EXPECT_EQ(ListedTestFamilies(true), (std::vector{3}));
  EXPECT_EQ(ListedTestFamilies(false).size(), 95u);
}

TEST_F(TestCodesTest, NamesInResultFiles) {
  for (int level = 5; level <= 18; ++level) {
    constexpr int domains[] = {0, 27, 42, 47, 50, 46, 48, 48, 48, 49, 47, 47, 47, 0};
    const int last = domains[level - 5];
    EXPECT_EQ(GetSkillDomainTestCode(false, level, last).empty(), last == 0) << level;
    EXPECT_EQ(GetSkillDomainTestCode(false, level, last + 1), "") << level;
    for (int n = 1; n <= last; ++n)
      EXPECT_TRUE(FindTestCode(GetSkillDomainTestCode(true, level, n))) << level << " " << n;
  }
  EXPECT_EQ(GetSkillDomainTestCode(false, 15, 31), "03301504");  // the last one for computation
  EXPECT_EQ(FindTestKind("MTAS-III MATH")->family, 56);
  EXPECT_EQ(FindTestKind("ACT"), nullptr);
  EXPECT_STREQ(FindScoreCode(49, "RSCO ", 'M')->code, "99990012");
  EXPECT_EQ(FindScoreCode(49, "RSCO", 'L'), nullptr);
}
