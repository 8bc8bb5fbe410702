#include "platform/dates.h"

#include <gtest/gtest.h>

#include "support/fixed_clock.h"

TEST(Dates, Typed) {
  constexpr DateRule field{2017};
  struct {
    const char* typed;
    DateRule rule;
    Typed result;
    const char* shown;
  } const cases[] = {
      {"03/05/18", field, Typed::Valid, "03/05/18"},
      {"3-5-2018", field, Typed::Valid, "03/05/18"},
      {" 3.5.18 ", field, Typed::Valid, "03/05/18"},
      {"3 / 5 / 18", field, Typed::Valid, "03/05/18"},
      {"3/15", field, Typed::Valid, "03/15/18"},
      {"9/15", field, Typed::Valid, "09/15/17"},
      {"3/15/", field, Typed::Valid, "03/15/18"},
      {"3/18", {.year = 2017, .noYear = NoYear::MonthAndYear}, Typed::Valid, "03/01/18"},
      {"3/15/18", {.year = 2017, .noYear = NoYear::MonthAndYear}, Typed::Valid, "03/15/18"},
      {"3/15", {.year = 2017, .noYear = NoYear::Refused}, Typed::Refused, "3/15"},
      {"5/6", BirthDateRule, Typed::Refused, "5/6"},
      {"5/6/10", BirthDateRule, Typed::Valid, "05/06/10"},
      {"2/6/2040", BirthDateRule, Typed::ToCome, "2/6/2040"},
      {"3/15/31", {.year = 2017, .longYear = true}, Typed::Valid, "03/15/2031"},
      {"3/15/32", {.year = 2017, .longYear = true}, Typed::Valid, "03/15/1932"},
      {"2/29/16", field, Typed::Valid, "02/29/16"},
      {"2/30/18", {.year = 2017, .rollOver = true}, Typed::Valid, "03/02/18"},
      {"12/31/17", {.year = 2017, .first = 2017, .last = 2018}, Typed::Valid, "12/31/17"},
      {"12/31/16", {.year = 2017, .first = 2017, .last = 2018}, Typed::OtherYear, "12/31/16"},
      {"1/1/19", {.year = 2017, .first = 2017, .last = 2018}, Typed::OtherYear, "1/1/19"},
      {" ", field, Typed::None, ""},
      {"", {.year = 2017, .blank = false}, Typed::Refused, ""},
      {"2/29/18", field, Typed::Refused, "2/29/18"},
      {"13/1/18", field, Typed::Refused, "13/1/18"},
      {"257/1/18", field, Typed::Refused, "257/1/18"},
      {"0/5/18", field, Typed::Refused, "0/5/18"},
      {"2026-09-15", {.year = 2017, .rollOver = true}, Typed::Refused, "2026-09-15"},
      {"a/b", {.year = 2017, .rollOver = true}, Typed::Refused, "a/b"},
      {"3//15", field, Typed::Refused, "3//15"},
      {"3/", field, Typed::Refused, "3/"},
      {"/3/5", field, Typed::Refused, "/3/5"},
      {"3/15 2018", field, Typed::Refused, "3/15 2018"},
      {"1/2/3/4", field, Typed::Refused, "1/2/3/4"},
      {"1225", field, Typed::Refused, "1225"},
      {"6/5/2040", field, Typed::Valid, "06/05/2040"},
      {"12/31/2099", field, Typed::Valid, "12/31/2099"},
      {"1/1/2100", field, Typed::Refused, "1/1/2100"},
      {"1/1/1904", field, Typed::Refused, "1/1/1904"},
      {"3/15/99999999999", field, Typed::Refused, "3/15/99999999999"},
  };
  for (const auto& c : cases) {
    std::string text = c.typed;
    Seconds1904 date = 1;
    EXPECT_TRUE(Date_FromField(text, c.rule, date) == c.result) << c.typed;
    EXPECT_EQ(text, c.shown);
    EXPECT_EQ(date, c.result == Typed::Valid ? *Date_FromTyped(c.shown, 2017) : text.empty() ? 0 : 1) << c.typed;
  }
  EXPECT_EQ(Date_FromTyped("1/1/70", 2017), 2'082'844'800);
  EXPECT_EQ(Date_FromTyped("", 2017), 0);
  EXPECT_EQ(Date_FromTyped("soon", 2017), std::nullopt);
}

TEST(Dates, TwoDigitsFollowTheSchoolYear) {
  struct {
    int schoolYear;
    const char* typed;
    int year;
    const char* shown;
  } const cases[] = {{2026, "9/8/26", 2026, "09/08/26"},     {2026, "6/5/40", 2040, "06/05/40"},
                     {2026, "6/5/41", 1941, "06/05/41"},     {2026, "9/8/1926", 1926, "09/08/1926"},
                     {2026, "6/5/2041", 2041, "06/05/2041"}, {2017, "9/8/2032", 2032, "09/08/2032"},
                     {2017, "9/8/32", 1932, "09/08/32"}};
  for (const auto& c : cases) {
    Date_SetSchoolYear(c.schoolYear);
    std::string text = c.typed;
    Seconds1904 date = 0;
    Date_FromField(text, {c.schoolYear}, date);
    EXPECT_EQ(Date_SecondsToRecord(date).year, c.year) << c.typed;
    EXPECT_EQ(text, c.shown);
  }
}

TEST(Dates, AsText) {
  EXPECT_EQ(Date_ToText(Date_RecordToSeconds({2017, 2, 31})), "03/03/17");
  EXPECT_EQ(Date_ToText(0), "");
  const auto time = [](std::int16_t hour, std::int16_t minute, std::int16_t second = 0) {
    return Date_RecordToSeconds({2018, 3, 15, hour, minute, second});
  };
  EXPECT_EQ(Time_ToText(time(0, 5, 9), true), "12:05:09 AM");
  EXPECT_EQ(Time_ToText(time(12, 0)), "12:00 PM");
  EXPECT_EQ(Time_ToText(time(13, 30)), "01:30 PM");
}

TEST(Dates, Today) {
  FixedClock clock({2018, 3, 15, 23, 59, 59});
  EXPECT_EQ(Date_AgeInYears(3, 15, 2008), 10);
  EXPECT_EQ(Date_AgeInYears(3, 16, 2008), 9);
  EXPECT_EQ(Date_AgeInYears(12, 1, 2018), 0);
  EXPECT_EQ(Date_DayOfWeek(0, 0, 0), 4);
  EXPECT_EQ(Date_DayOfWeek(1, 1, 18), 1);

  Sys_WaitTicks(60);
  EXPECT_EQ(Date_ToText(Date_Now()), "03/16/18");
}
