#include "state/minnesota/marss_records.h"
#include "state/minnesota/marss_values.h"

#include <gtest/gtest.h>

#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/records/attendance_record.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
using Lines = std::vector<MarssStatusLine>;

AttendanceRec memberFrom(int day) {
  AttendanceRec r;
  std::fill_n(r.AttendanceValue.begin(), day - 1, NonmemberDay);
  r.AttCodes[0] = 214;
  r.LastLocation = 3;
  return r;
}

class MarssRecords : public testing::Test {
 protected:
  MarssRecords() { StateDistrictNumberText = "0625", DistrictTypeText = "01"; }
  ~MarssRecords() override {
    DistrictNumber = 0;
    StateDistrictNumberText = DistrictTypeText = "";
    SessionPrivileges = {};
    MemList_Set({});
  }
  TestDistrict school;
};

TEST_F(MarssRecords, AFirstLineFollowsTheDistrictsRules) {
  struct Case {
    int district, resident, transporting, type, transportingType, aid, percent;
  };
  for (const Case& c : {Case{1, 625, 625, 1, 1, 0, 100},
                        {2525, 0, 0, 1, 1, 19, 999},
                        {2540, 0, 0, 1, 1, 3, 999},
                        {2597, 1, 1, 3, 3, 8, 100},
                        {2622, 625, 0, 1, 1, 0, 999}}) {
    DistrictNumber = c.district;
    Lines lines;
    EXPECT_TRUE(UpdateFirstMarssStatusLine({.Grade = 7}, {.MN_Transportation = 2}, memberFrom(1), lines));
    EXPECT_EQ(lines, (Lines{{.ResidentDistrictNumber = static_cast<std::int16_t>(c.resident),
                             .TransportingDistNum = static_cast<std::int16_t>(c.transporting),
                             .PercentEnrolled = static_cast<std::int16_t>(c.percent),
                             .StatusStartDate = 1,
                             .Grade = 13,
                             .DistrictType = static_cast<std::uint8_t>(c.type),
                             .StateAidCategory = static_cast<std::uint8_t>(c.aid),
                             .LastLocationOfAttendance = 3,
                             .SpecialEdEvalStatus = 1,
                             .TransportingDistType = static_cast<std::uint8_t>(c.transportingType),
                             .TransportationCode = 2}}))
        << c.district;
    EXPECT_FALSE(UpdateFirstMarssStatusLine({.Grade = 7}, {.MN_Transportation = 2}, memberFrom(1), lines));
  }
}

TEST_F(MarssRecords, AFirstLineFollowsAttendance) {
  struct Case {
    MarssStatusLine line;
    int member, start, location;
  };
  for (const Case& c : {Case{{.StatusStartDate = 1}, 12, 12, 14},
                        {{.PercentEnrolled = 999, .StatusStartDate = 1}, 12, 1, 14},
                        {{.StatusStartDate = 1, .StateAidCategory = 46}, 12, 1, 14},
                        {{.StatusStartDate = 200}, 12, 200, 14},
                        {{.StatusStartDate = 5}, 1, 1, 3},
                        {{.StatusStartDate = 5}, 256, 5, 14}}) {
    Lines lines{c.line};
    UpdateFirstMarssStatusLine({}, {}, memberFrom(c.member), lines);
    EXPECT_EQ(lines[0].StatusStartDate, c.start) << c.member;
    EXPECT_EQ(lines[0].LastLocationOfAttendance, c.location) << c.member;
  }
  for (const auto& [grade, typed, code] : {std::tuple(12, 40, 8), {11, 40, 40}, {12, 4, 4}, {11, 8, 8}}) {
    Lines lines{{.Grade = marss::gradeIndex(11), .StatusEndCode = static_cast<std::uint8_t>(typed)}};
    UpdateFirstMarssStatusLine({.Grade = static_cast<std::uint8_t>(grade)}, {}, memberFrom(1), lines);
    EXPECT_EQ(lines[0].StatusEndCode, code) << "now in grade " << grade;
  }
  Lines two{{.PSEOHours = 5, .StatusStartDate = 1, .Grade = 3}, {.StatusStartDate = 90}};
  EXPECT_TRUE(UpdateFirstMarssStatusLine({.Grade = 7}, {.MN_Transportation = 2}, memberFrom(1), two));
  EXPECT_EQ(two[0], (MarssStatusLine{.StatusStartDate = 1, .Grade = 3, .LastLocationOfAttendance = 3}));
}

TEST_F(MarssRecords, AllAreBroughtUpToDateOrNone) {
  TestDatabase_Open();
  TestDatabase_Make({&names::Students, &names::Attendance, &names::AttCodes, &names::AttLastLocation, &names::Marss});
  for (const int number : {1, 2, 3, 4}) {
    StudentSummaryRecord s;
    s.StuRefNum = 700u + static_cast<std::uint32_t>(number);
    s.IsInUse = true;
    s.DbBuildingNumber = number == 4 ? 12 : 5;
    MemList_Put(number, s);
  }
  SqlErrorList e;
  ASSERT_EQ(SqlWriteStudent_Marss(e, 702, {{.StatusStartDate = 1}, {.StatusStartDate = 40}}), 0);
  const auto stored = [&] {
    std::vector<std::size_t> counts;
    for (Lines lines; const int number : {1, 2, 3, 4}) {
      EXPECT_EQ(ReadMarssRecord(number, false, lines), Access::ReadOnly);
      counts.push_back(lines.size());
    }
    return counts;
  };
  const std::vector<std::size_t> before{0, 2, 0, 0};
  UiScript ui;
  ui.answer("Write access to MARSS is needed to complete this operation.");
  SessionPrivileges.StateReporting = 2;
  EXPECT_FALSE(UpdateAllMarssStatusLines());
  SessionPrivileges.StateReporting = 1;
  sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); };
  ui.answer("Error writing to MARSS file.");
  EXPECT_FALSE(UpdateAllMarssStatusLines());
  sqlFault = {};
  EXPECT_EQ(stored(), before);

  Connection other;
  TestDatabase_Open(other);
  ASSERT_EQ(other.run(e, "START TRANSACTION"), 0);
  ASSERT_EQ(other.run(e, "UPDATE `1718_Marss` SET Grade=5"), 0);
  SqlDefaultConnection.setLockWait(e, 0);
  EXPECT_FALSE(UpdateAllMarssStatusLines(false));
  Lines lines;
  {
    const AllOrNothing locking;
    EXPECT_EQ(ReadMarssRecord(2, true, lines), Access::ReadOnly);
  }
  ASSERT_EQ(other.run(e, "ROLLBACK"), 0);

  EXPECT_TRUE(UpdateAllMarssStatusLines());
  EXPECT_FALSE(SqlDefaultConnection.inTransaction);
  EXPECT_EQ(stored(), (std::vector<std::size_t>{1, 2, 1, 0}));
  SessionPrivileges.StateReporting = 2;
  EXPECT_TRUE(UpdateAllMarssStatusLines());  // nothing has changed since
}

TEST(MarssNumber, HasThirteenCharactersInFiles) {
  for (const auto& [number, written] : {std::pair{"0625000012345 ", "0625000012345"},
                                        {"06250000123456", "0625000012345"},
                                        {"062500001234", "0000000000000"}})
    EXPECT_EQ(marssNumber({.MarssAlternateID = number}), written);
}

TEST(MarssLines, WhatOneTypesAndAnotherCalculatesIsJoinedValueByValue) {
  const std::vector<MarssStatusLine> stored{{.PercentEnrolled = 70}}, typed{{.PercentEnrolled = 60}},
      calculated{{.PercentEnrolled = 70, .MembershipDays = 171}};
  Overlap both;
  const std::vector<MarssStatusLine> joined{{.PercentEnrolled = 60, .MembershipDays = 171}};
  EXPECT_EQ(JoinMarssLines(calculated, stored, typed, both), joined);
  EXPECT_FALSE(both.found);
}
}  // namespace
