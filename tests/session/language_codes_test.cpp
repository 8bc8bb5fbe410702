#include "session/codes/language_codes.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "session/codes/countries.h"
#include "sql/tables/Sql_Students.h"

namespace {
enum { MN = 1, IA = 4, WI = 5, NE = 6 };
struct LanguageCodes : testing::Test {
  void TearDown() override { StateSelector = MN; }
};

StudentSummaryRecord Speaker(char first, char second) {
  return {.IsIaOrSdLanguageSelect = true,
          .HomeLanguage = static_cast<std::uint8_t>(first),
          .IaOrSdLanguageChar2 = static_cast<std::uint8_t>(second)};
}
}  // namespace

TEST_F(LanguageCodes, EveryChoiceReturnsTheSameLanguage) {
  const auto rows = LanguageCode().rows;
  EXPECT_EQ(rows.size(), 534u);
  std::map<std::string, int> numbers;
  std::set<std::string> names;
  for (const CodeRow& row : rows.first(532)) {
    EXPECT_EQ(numbers.emplace(row.text, row.code).first->second, row.code)
        << row.label;  // a file's code means one number
    EXPECT_TRUE(names.insert(row.label).second) << row.label;
    for (const int state : {IA, NE}) {
      StateSelector = static_cast<std::int16_t>(state);
      StudentSummaryRecord s;
      SetStudentLanguageFromText(state == IA ? row.text : std::to_string(row.code), s);
      EXPECT_EQ(LanguageCodeOfStudent(s), row.code);
      EXPECT_EQ(LanguageIsoCodeOfStudent(s), row.text);
    }
  }
}

TEST_F(LanguageCodes, StoredLanguages) {
  EXPECT_EQ(LanguageCodeOfStudent({}), 1290);
  EXPECT_EQ(LanguageIsoCodeOfStudent({}), "eng");
  EXPECT_EQ(LanguageCodeOfStudent(Speaker('S', 'O')), 4170);
  EXPECT_EQ(LanguageCodeOfStudent(Speaker(' ', ' ')), 1290);
  StudentSummaryRecord s;
  SetStudentLanguage(s, 2380);
  EXPECT_EQ(s.IaOrSdLanguageChar2 * 256 + s.HomeLanguage, 0x894C);
  EXPECT_EQ(LanguageCodeOfStudent(s), 2380);
  StateSelector = IA;
  SetStudentLanguageFromText("xyz", s);
  EXPECT_FALSE(s.IsIaOrSdLanguageSelect);
}

TEST_F(LanguageCodes, Names) {
  EXPECT_EQ(LanguageNameForCode(0) + LanguageNameForCode(1), "English");
  EXPECT_EQ(LanguageNameForCode(9999), "Other language");
  EXPECT_EQ(LanguageNameForStudentCode("020"), "Hmong");
  EXPECT_EQ(LanguageNameForStudentCode("999"), "Unknown");
  StateSelector = IA;
  EXPECT_EQ(LanguageNameForCode(9999), "Other - Reserved for local use");
  StateSelector = WI;
  EXPECT_EQ(LanguageNameForStudentCode("som"), "Somali");
  EXPECT_EQ(LanguageNameForStudentCode("SOM"), "");
}

TEST_F(LanguageCodes, Countries) {
  const CodeList& list = BirthCountry();
  EXPECT_EQ(list.rows.size(), 247u);
  for (int n = 1; n <= 247; ++n) EXPECT_EQ(list.index(list.at(n)), n);
  EXPECT_EQ(CountryNameOfCode("ZWE"), "Zimbabwe");
  EXPECT_EQ(CountryNameOfCode("??"), "United States Of America");
  EXPECT_EQ(CountryNameOfCode("FM"), "Micronesia");
}
