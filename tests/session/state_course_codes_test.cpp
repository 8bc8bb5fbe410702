#include "session/codes/state_course_codes.h"

#include <gtest/gtest.h>

#include "session/session.h"
#include "sql/tables/Sql_Transcript.h"

TEST(StateCourseCodes, AnIdentifierReturnsAsItWasTyped) {
  struct Case {
    int state, district;
    const char *typed, *shown;
  };
  for (const Case& c : {Case{4, 1, "01001G10011", "01001G10011"},
                        {4, 1, "1001G10011", ""},
                        {6, 2082, "7", "7"},
                        {6, 2082, "123", "0"},
                        {6, 1, "7", ""}}) {
    StateSelector = static_cast<std::int16_t>(c.state);
    DistrictNumber = c.district;
    TranscriptCourse course;
    SetScedFieldsFromCode(course, c.typed);
    EXPECT_EQ(FormatStateCourseId(course), c.shown) << c.typed;
  }
}

TEST(StateCourseCodes, Institutions) {
  StateSelector = Iowa;
  EXPECT_TRUE(IsValidScedCourseLevel('X') && !IsValidScedCourseLevel('g'));
  EXPECT_EQ(FormatStateInstitutionCode(623), "06230000");
  EXPECT_EQ(FormatStateInstitutionCode(123456), "123456");
  EXPECT_EQ(FormatStateInstitutionCode(6230000), "06230000");
  StateSelector = Nebraska;
  EXPECT_FALSE(IsValidScedCourseLevel('X'));
  EXPECT_EQ(FormatStateInstitutionCode(1234567), "123456");
  StateSelector = Minnesota;
  EXPECT_EQ(ClampCourseOriginationIndex(82), 1);
}
