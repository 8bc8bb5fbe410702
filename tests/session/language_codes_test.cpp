#include "session/codes/language_codes.h"

#include <gtest/gtest.h>

#include <set>

#include "platform/files.h"
#include "session/codes/countries.h"
#include "session/codes/iso_languages.h"
#include "sql/tables/Sql_Students.h"
#include "support/ui_script.h"

namespace {
struct LanguageCodes : testing::Test {
  void SetUp() override { fs::create_directories(folder); }
  void TearDown() override {
    StateSelector = Minnesota;
    fs::remove_all(folder);
    LoadStateLanguages(folder);
  }
  void supply(std::string_view text) {
    ASSERT_EQ(File_Replace(folder / "Languages.csv", text), noErr);
    LoadStateLanguages(folder);
  }

  const fs::path folder = File_GetPrefsFolder() / "languages";
  UiScript ui;
};

StudentSummaryRecord OfLetters(char first, char second) {
  return {.IsIaOrSdLanguageSelect = true,
          .HomeLanguage = static_cast<std::uint8_t>(first),
          .IaOrSdLanguageChar2 = static_cast<std::uint8_t>(second)};
}

StudentSummaryRecord Speaker(std::int16_t state, std::string_view code) {
  StateSelector = state;
  StudentSummaryRecord s;
  SetStudentLanguageFromText(code, s);
  return s;
}

std::string Known(const StudentSummaryRecord& s) {
  const auto number = LanguageCodeOfStudent(s);
  return (number ? std::to_string(*number) : "?") + " " + LanguageIsoCodeOfStudent(s).value_or("?") + " " +
         LanguageNameOfStudent(s);
}
}  // namespace

TEST_F(LanguageCodes, EveryLanguageReturnsAndFourHaveANumber) {
  std::set<std::string> codes;
  std::set<int> numbers;
  for (const CodeRow& row : IsoLanguages().rows) {
    EXPECT_TRUE(codes.insert(row.text).second) << row.text;
    const StudentSummaryRecord s = Speaker(Iowa, row.text);
    EXPECT_EQ(LanguageIsoCodeOfStudent(s), row.text);
    if (const auto number = LanguageCodeOfStudent(s)) numbers.insert(*number);
  }
  EXPECT_EQ(numbers, (std::set{10, 1290, 4170, 9999}));
}

TEST_F(LanguageCodes, WhatIsKnownWithoutAndWithTheStatesList) {
  const struct {
    StudentSummaryRecord student;
    const char *without, *with;
  } cases[] = {{{}, "1290 eng English", "1290 eng English"},
               {OfLetters(' ', ' '), "1290 eng English", "1290 eng English"},
               {OfLetters('S', 'O'), "4170 som Somali", "4170 som Somali"},
               {OfLetters('E', 'S'), "? spa Spanish", "77 spa Spanish"},
               {OfLetters('Q', 'Q'), "? ? ", "? ? "},
               {Speaker(Iowa, "SPA"), "? spa Spanish", "77 spa Spanish"},
               {Speaker(Iowa, "xyz"), "1290 eng English", "1290 eng English"},
               {Speaker(Nebraska, "77"), "77 ? ", "77 spa Spanish"},
               {Speaker(Nebraska, "2380"), "2380 ? ", "2380 ? K\xE9, old"}};
  for (const auto& c : cases) EXPECT_EQ(Known(c.student), c.without);
  supply("\xEF\xBB\xBFNumber,ISO code,Name\r\n0077,spa\r\n\r\n2380,,\"K\xC3\xA9, old\"");
  for (const auto& c : cases) EXPECT_EQ(Known(c.student), c.with);
  const StudentSummaryRecord typed = Speaker(Nebraska, "2380");
  EXPECT_EQ(typed.IaOrSdLanguageChar2 * 256 + typed.HomeLanguage, 0x894C);
}

TEST_F(LanguageCodes, AFaultyListIsToldAndNotUsed) {
  for (const char* line : {"spa,77", "10000,ger", "78,de", "78;ger;German"}) {
    ui.answer("Languages.csv is not used: line 2");
    supply(std::string("77,spa\n") + line);
    EXPECT_EQ(Known(Speaker(Nebraska, "77")), "77 ? ") << line;
  }
}

TEST_F(LanguageCodes, WhoeverWritesAFileLearnsOfUnknownOnes) {
  StudentSummaryRecord spanish = Speaker(Iowa, "spa"), numbered = Speaker(Nebraska, "77"), english;
  spanish.LastName = "Ruiz";
  numbered.LastName = "Vang";
  ui.answer("Ruiz,  (#0): Spanish").answer("Vang,  (#0): 77");
  WarnOfUnknownLanguages(std::array{&english, &spanish, &numbered}, LanguageFiledAs::Number);
  WarnOfUnknownLanguages(std::array{&english, &spanish, &numbered}, LanguageFiledAs::IsoCode);
  WarnOfUnknownLanguages(std::array{&english, &spanish}, LanguageFiledAs::IsoCode);
}

TEST_F(LanguageCodes, Names) {
  EXPECT_EQ(LanguageNameOfStudent(Speaker(Nebraska, "9999")), "Other language");
  EXPECT_EQ(LanguageNameOfStudent(Speaker(Iowa, "qaa")), "Other - Reserved for local use");
  StateSelector = Minnesota;
  EXPECT_EQ(LanguageNameForStudentCode("020"), "Hmong");
  EXPECT_EQ(LanguageNameForStudentCode("300"), "Unknown");
  supply("300,spa,Ours");
  EXPECT_EQ(LanguageNameForStudentCode("300"), "Ours");
  EXPECT_EQ(Known(OfLetters('E', 'S')), "? spa Spanish");  // Minnesota's numbers are from another list
  StateSelector = Wisconsin;
  EXPECT_EQ(LanguageNameForStudentCode("som"), "Somali");
  EXPECT_EQ(LanguageNameForStudentCode("SOM"), "");
}

TEST_F(LanguageCodes, Countries) {
  EXPECT_EQ(BirthCountry().rows.size(), 247u);
  EXPECT_EQ(CountryNameOfCode("ZWE"), "Zimbabwe");
  EXPECT_EQ(CountryNameOfCode("??"), "United States Of America");
  EXPECT_EQ(CountryNameOfCode("FM"), "Micronesia");
}
