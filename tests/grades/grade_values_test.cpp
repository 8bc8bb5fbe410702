#include "grades/vocabulary/grade_values.h"

#include <gtest/gtest.h>

#include "session/course_table.h"
#include "session/session.h"
#include "support/database.h"
#include "support/ui_script.h"

namespace {
class GradeValuesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterSysInfoTables(0, 2017);
    TestDatabase_Make({&names::SysInfo_GradeValues});
    grades = {};
    grades[13] = {.Name = "A ", .Value = 4, .IsCredit = true, .IsInGPA = true, .RaisedValue = 5, .LoweredValue = 3.5F};
  }
  void TearDown() override {
    grades = {};
    DistrictNumber = 0;
  }
  SqlErrorList e;
  GradeValueTable& grades = CurrentAdminInfo->GradeValues;
};
}  // namespace

TEST_F(GradeValuesTest, ARefusedValueLosesNoGrade) {
  ASSERT_TRUE(SaveGradeNames());
  const GradeValueTable stored = grades;
  grades[99].Value = 1000;
  {
    UiScript ui;
    ui.answer("Out of range");
    EXPECT_FALSE(SaveGradeNames());
  }
  GradeValueTable read{};
  ASSERT_TRUE(ReadGradeNames(read));
  EXPECT_EQ(read, stored);
}

TEST_F(GradeValuesTest, DependOnTheScale) {
  EXPECT_EQ(GetGradeValueByScale(13, GradingScale::Regular), 4);
  EXPECT_EQ(GetGradeValueByScale(13, GradingScale::Raised), 5);
  EXPECT_EQ(GetGradeValueByScale(13, GradingScale::Lowered), 3.5);
  EXPECT_EQ(GetGradeValueByScale(13, 3), 4);
  EXPECT_EQ(GetGradeValueByScale(213, GradingScale::Regular), 0);
  EXPECT_TRUE(IsGradeExcludedFromGPA(0) && IsGradeExcludedFromGPA(1));
  EXPECT_FALSE(IsGradeExcludedFromGPA(2) || IsGradeExcludedFromGPA(18));
  DistrictNumber = 1916;
  EXPECT_TRUE(IsGradeExcludedFromGPA(18));
}
