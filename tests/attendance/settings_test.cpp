#include <gtest/gtest.h>

#include "attendance/period_lists.h"
#include "attendance/reasons_cutoffs.h"
#include "attendance/special_days.h"
#include "session/student_index.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
class AttendanceSettingsTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    const TestDistrict district;
    for (const int building : {0, 5, 12}) {
      RegisterSysInfoTables(building, 2017);
      TestDatabase_Make({&names::SysInfo_Reasons, &names::SysInfo_Cutoffs});
      for (TableName* table : AllTableNames())
        if (std::string_view(table->base()).starts_with("SysInfo_SpecialAtt")) TestDatabase_Make({table});
    }
  }
  // Makes each statement of the operation fail once. The user is told of every failure.
  static void failing(const std::function<bool()>& operation, const std::function<void(int)>& check) {
    UiScript ui;
    SqlFault_EachStatement(
        [&] {
          sqlFault = [&, fault = sqlFault](std::string_view text) { return fault(text) && (ui.answer(""), true); };
          return operation();
        },
        check);
  }
  SqlErrorList e;
};

TEST_F(AttendanceSettingsTest, ADistrictLoginSeesThePeriodsOfEachBuilding) {
  const TestDistrict district(TestDistrict::District);
  for (const int building : {0, 5, 12}) {
    RegisterBuildingTables(building, 2017);
    TestDatabase_Make({&names::PeriodAttendance, &names::Attendance});
    if (building)
      ASSERT_EQ(SqlWriteDay_PeriodAttendance(e, static_cast<std::int16_t>(20 - building),
                                             std::vector{PeriodAttendanceRow{.StuRefNum = 9, .Attend = {0xC0}}}),
                0);
  }
  RegisterBuildingTables(0, 2017);
  const auto marks = PeriodMarks::load();
  ASSERT_TRUE(marks);
  EXPECT_EQ(marks->of(9, 9, 9).size(), 1u) << "of building 12, although building 5 comes first";
  EXPECT_EQ(marks->of(9, 1, 255).size(), 2u);
}

TEST_F(AttendanceSettingsTest, KeepsSpecialDaysOfEachBuilding) {
  SpecialDaysGrid typed{};
  typed[9][17] = NoSchool;
  typed[169][17] = NoSchool;
  typed[170][17] = NoSchool;
  typed[254][0] = NoMorning;
  {
    const TestDistrict school;
    failing([&] { return WriteSpecialAtt(typed); },
            [&](int) {
              EXPECT_EQ(CurrentAdminInfo->SpecialDaysGrid, SpecialDaysGrid{});
              ASSERT_TRUE(LoadSpecialAttAllGrades());
              EXPECT_EQ(CurrentAdminInfo->SpecialDaysGrid, SpecialDaysGrid{});
            });
    EXPECT_EQ(CurrentAdminInfo->SpecialDaysGrid, typed);

    StudentSummaryRecord junior;
    junior.IsInUse = junior.IsMember = true, junior.DbBuildingNumber = 5, junior.Grade = 11;
    MemList_Put(1, junior);
    SchoolDataRecord data;
    data.Lines[16].SchoolGradeData03 = 99;
    ASSERT_TRUE(AdjustDaysInSession(170, data));
    EXPECT_EQ(data.Lines[17].SchoolGradeData03, 168);
    EXPECT_EQ(data.Lines[16].SchoolGradeData03, 99);
    MemList_Set({});
  }
  const TestDistrict district(TestDistrict::District);
  int statements = 0;
  sqlFault = [&](std::string_view) { return ++statements < 0; };
  ASSERT_TRUE(LoadSpecialAttAllGrades());
  sqlFault = {};
  EXPECT_EQ(statements, BuildingCount) << "one a building, for all grades";
  EXPECT_EQ(CurrentAdminInfo->SpecialDaysGrid, SpecialDaysGrid{});
  EXPECT_EQ(AdminInfoOfBuilding(1)->SpecialDaysGrid, typed);
  const SpecialDayCounts counts = TallySpecialDaysByBuildingGrade(1, 0, {0, 254});
  EXPECT_EQ(std::pair(counts.noSchool, counts.halfDays), std::pair(0, 1));
}

TEST_F(AttendanceSettingsTest, KeepsReasonsAndCutoffsTogether) {
  const TestDistrict school;
  ReasonsAndCutoffs typed;
  typed.ReasonTexts[99] = "Illness";
  typed.ReasonValidFlags[99] = true;
  typed.AttendanceCutoffs[12] = {2, 5};
  failing([&] { return WriteReasonsAndCutoffs(typed); },
          [&](int) {
            ASSERT_TRUE(ReadReasonsAndCutoffs());
            EXPECT_TRUE(CurrentAdminInfo->ReasonTexts[99].empty());
          });
  ClearAdminInfo();
  failing([] { return ReadReasonsAndCutoffs(); },
          [](int) { EXPECT_EQ(CurrentAdminInfo->AttendanceCutoffs[12], AttendanceCutoff{}); });
  EXPECT_EQ(static_cast<ReasonsAndCutoffs&>(*CurrentAdminInfo), typed);
}
}  // namespace
