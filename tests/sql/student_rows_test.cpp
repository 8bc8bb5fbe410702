#include <gtest/gtest.h>

#include "sql/other_tables.h"
#include "sql/tables/Sql_EarlyEducation.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_Marss.h"
#include "sql/tables/Sql_ProgramsFact.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Sims.h"
#include "support/database.h"

namespace {
const Seconds1904 day = Date_RecordToSeconds({.year = 2017, .month = 9, .day = 5});

class StudentRowsTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
  }
  // Whichever statement fails, the student keeps the old list, and others keep theirs.
  template <class Rec>
  void WritesWhole(Rc (*read)(SqlErrorList&, std::vector<Rec>&, std::uint32_t, bool),
                   Rc (*readAll)(SqlErrorList&, ByStuRefNum<Rec>&),
                   Rc (*write)(SqlErrorList&, std::uint32_t, const std::vector<Rec>&), const std::vector<Rec>& before,
                   const std::vector<Rec>& after) {
    constexpr std::uint32_t ann = 4'000'000'000, bob = 7;
    const auto of = [&](std::uint32_t student) {
      std::vector<Rec> list;
      EXPECT_EQ(read(e, list, student, false), 0) << e.message;
      return list;
    };
    ASSERT_EQ(write(e, ann, before), 0) << e.message;
    ASSERT_EQ(write(e, bob, before), 0) << e.message;
    SqlFault_EachStatement([&] { return write(e, ann, after) == 0; }, [&](int) { EXPECT_EQ(of(ann), before); });
    EXPECT_EQ(of(ann), after);
    EXPECT_EQ(of(bob), before);
    ByStuRefNum<Rec> all;
    ASSERT_EQ(readAll(e, all), 0) << e.message;
    EXPECT_EQ(all.size(), 2u);
    EXPECT_EQ(all[ann], after);
    EXPECT_EQ(write(e, 0, before), -1);
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  SqlErrorList e;
};

TEST_F(StudentRowsTest, EnrollmentHistory) {
  TestDatabase_Make({&names::EnrollmentHistoryV3});
  const EnrollmentHistoryRecord closed{
      .FTE = 100, .EntryCode = 1, .ExitCode = 4, .EntryDate = day, .EntryType = "01821"};
  const EnrollmentHistoryRecord open{.EntryCode = 82, .JrSrRule = true, .IepLevel = 3};
  WritesWhole<EnrollmentHistoryRecord>(SqlFetchByStuRefNum_EnrollmentHistoryV3, SqlFetchAll_EnrollmentHistoryV3,
                                       SqlWriteStudent_EnrollmentHistoryV3, {closed}, {closed, open});
  std::int64_t used = 0;
  SqlDefaultConnection.rows(e, "SELECT SUM(IsUsed) FROM `1718_EnrollmentHistoryV3`", {},
                            [&](auto r) { used = r[0].i; });
  EXPECT_EQ(used, 3);
  const ByStuRefNum<EnrollmentHistoryRecord> changed = {{7, {open}}, {9, {closed}}};
  ByStuRefNum<EnrollmentHistoryRecord> stored;
  SqlFault_EachStatement([&] { return SqlWriteStudents_EnrollmentHistoryV3(e, changed) == 0; },
                         [&](int) {
                           ASSERT_EQ(SqlFetchAll_EnrollmentHistoryV3(e, stored), 0);
                           EXPECT_EQ(stored[7], std::vector{closed});
                         });
  ASSERT_EQ(SqlFetchAll_EnrollmentHistoryV3(e, stored), 0);
  EXPECT_EQ(stored[7], std::vector{open});
  EXPECT_EQ(stored.size(), 3u);

  Run("ALTER TABLE `1718_EnrollmentHistoryV3` DROP COLUMN EntryType");
  const OtherTables lastYear(2017, 0);
  ASSERT_EQ(SqlFetchAll_EnrollmentHistoryV3(e, stored), 0) << e.message;
  EXPECT_EQ(stored[9].at(0).EntryDate, day);
}

TEST_F(StudentRowsTest, StateRows) {
  TestDatabase_Make({&names::ProgramsFact, &names::Marss, &names::EarlyEducation, &names::Sims});
  WritesWhole<ProgramFactRecord>(SqlFetchStudent_ProgramFacts, SqlFetchAll_ProgramFacts, SqlWriteStudent_ProgramFacts,
                                 {{.Type = 3, .BeginningDate = day, .SchoolCode = "28-0001-004"}}, {{}, {.Type = 1}});
  WritesWhole<MarssStatusLine>(SqlFetchByStuRefNum_Marss, LoadFileIntoMem_Marss, SqlWriteStudent_Marss,
                               {{.StatusStartDate = 1, .StatusEndDate = 40}, {.StatusStartDate = 41}},
                               {{.IsPSEOParticipation = true, .StatusStartDate = 2, .TransportationCode = -1}});
  EarlyEducationRecord scholarship{.RecordKind = 1, .RegistrationDate = day + 3661, .CountyOfResidence = "62"};
  scholarship.RegisteringPerson2 = {.LastName = "Lee", .DateOfBirth = day, .NoOfPeopleInHousehold = 5};
  WritesWhole<EarlyEducationRecord>(SqlFetchByStuRefNum_EarlyEducation, SqlFetchAll_EarlyEducation,
                                    SqlWriteStudent_EarlyEducation, {scholarship}, {{}, scholarship});

  std::optional<SimsRow> sims = SimsRow{.MembershipDays = 1525, .StatusStartDate = 3};
  ASSERT_EQ(SqlWriteStudent_Sims(e, 7, sims), 0) << e.message;
  ASSERT_EQ(SqlWriteStudent_Sims(e, 8, sims), 0) << e.message;
  sims->StatusEndCode = 16;
  ASSERT_EQ(SqlWriteStudent_Sims(e, 8, sims), 0) << e.message;
  ASSERT_EQ(SqlWriteStudent_Sims(e, 7, {}), 0) << e.message;
  std::unordered_map<std::uint32_t, SimsRow> all;
  ASSERT_EQ(SqlFetchAll_Sims(e, all), 0);
  EXPECT_EQ(all.size(), 1u);
  EXPECT_EQ(all[8], sims);
  ASSERT_EQ(SqlFetchByStuRefNum_Sims(e, sims, 7, false), 0);
  EXPECT_FALSE(sims);
}

TEST_F(StudentRowsTest, Removals) {
  TestDatabase_Make({&names::Removals});
  WritesWhole<RemovalRecord>(SqlFetchOneStudent_Removals, SqlFetchAll_Removals, SqlWriteStudent_Removals,
                             {{.Date = day, .ID = 70000}}, {{.Date = day, .WeaponType = 'K'}, {.Date = day + 86400}});
  EXPECT_LT(SqlWriteStudent_Removals(e, 7, {{.Date = day}, {.Date = day + 3600}}), 0);  // two on one day
  EXPECT_EQ(SqlStateToErrorCode(e), 4);
}

TEST_F(StudentRowsTest, IncidentsWithTheirRemovals) {
  TestDatabase_Make({&names::Incidents_WI, &names::Removals_WI});
  const IncidentRecord fight{.Date = day,
                             .Year = 2018,
                             .PrimaryIncidentType = "AS",
                             .removals = {{.Type = "OS", .PrimaryDisabilityID = "CD  "}, {.Type = "EX"}}};
  const IncidentRecord drugs{.PrimaryIncidentType = "DG", .SecondaryIncidentType = "XX"};
  WritesWhole<IncidentRecord>(SqlFetchStudent_Incidents_WI, SqlFetchAll_Incidents_WI, SqlWriteStudent_Incidents_WI,
                              {fight}, {drugs, fight});
  Run("DELETE FROM `1718_Incidents_WI` WHERE StuRefNum=4000000000 AND IncidentID=1");
  std::vector<IncidentRecord> left;
  ASSERT_EQ(SqlFetchStudent_Incidents_WI(e, left, 4'000'000'000, false), 0);
  EXPECT_EQ(left, std::vector{fight});  // removals stay with their incident
}
}  // namespace
