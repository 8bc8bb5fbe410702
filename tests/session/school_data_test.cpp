#include "session/school_data.h"

#include <gtest/gtest.h>

#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
void makeTables() {
  for (const int building : {0, 5, 12}) {
    const TableName::Switch there(names::SysInfo_SchoolData, names::SysInfo_SchoolData.made(2017, building));
    TestDatabase_Make({&names::SysInfo_SchoolData});
  }
}

TEST(SchoolData, BelongsToTheOpenBuilding) {
  const TestDistrict school;
  TestDatabase_Open();
  makeTables();
  ASSERT_TRUE(ReadSysInfoSchoolData());
  SchoolDataRecord& data = CurrentAdminInfo->SchoolData;
  EXPECT_EQ(data.Lines[20].BuildingNumber, 5);
  {
    UiScript ui;
    ui.answer("Please set the End of Year Day # using MARSS->DATA->EDIT SCHOOL DATA.");
    EXPECT_FALSE(EndOfYearDaysSet("MARSS->DATA->EDIT SCHOOL DATA"));
  }
  data.YearCapture = 175;
  data.Lines[6] = {.SchoolGradeData03 = 170, .BuildingNumber = 7, .KindergartenIndicator = 'A', .TitleOne = 'B'};
  const SchoolDataRecord typed = data;
  ASSERT_TRUE(SaveSysInfoSchoolData());
  data = {};
  ASSERT_TRUE(ReadSysInfoSchoolData());
  EXPECT_EQ(data, typed);

  const TestDistrict district(TestDistrict::District);
  ASSERT_TRUE(ReadSysInfoSchoolData());
  EXPECT_EQ(CurrentAdminInfo->SchoolData.Lines[0].BuildingNumber, 0);
  EXPECT_EQ(AdminInfoOfBuilding(1)->SchoolData, typed);
  EXPECT_EQ(AdminInfoOfBuilding(2)->SchoolData.Lines[0].BuildingNumber, 12);
  UiScript ui;
  ui.answer("Please set the End of Year Day # for all buildings using EDIT->EDIT SCHOOL DATA.");
  EXPECT_FALSE(EndOfYearDaysSet());
  AdminInfoOfBuilding(2)->SchoolData.YearCapture = 170;
  EXPECT_TRUE(EndOfYearDaysSet());
}
}  // namespace
