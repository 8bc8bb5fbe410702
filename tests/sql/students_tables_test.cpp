#include "sql/tables/Sql_Students.h"

#include <gtest/gtest.h>

#include "sql/other_tables.h"
#include "support/database.h"

namespace {
class StudentsTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
    TestDatabase_Make({&names::Students});
    for (const int n : {2, 5, 9}) {
      StudentSummaryRecord s{.StudentID = n * 100, .StuRefNum = n * 1000u, .LastName = "Student", .IsInUse = true};
      ASSERT_EQ(SqlInsert_Students(e, s, n), 0) << e.message;
    }
  }
  StudentSummaryRecord summary(int recordNumber) {
    StudentSummaryRecord s;
    EXPECT_EQ(SqlFetchOneStudent_Students(e, s, recordNumber, false), 0) << e.message;
    return s;
  }
  GeneralStudentRow general(int recordNumber) {
    GeneralStudentRow g;
    EXPECT_EQ(SqlFetchOneStudent_MoreStudents(e, g, recordNumber, false), 0) << e.message;
    return g;
  }
  SqlErrorList e;
};

TEST_F(StudentsTest, EveryoneStandsAtTheRecordNumber) {
  std::vector<StudentSummaryRecord> all;
  ASSERT_EQ(LoadAllStudentSummaries(e, all), 0) << e.message;
  ASSERT_EQ(all.size(), 10u);
  for (std::size_t n = 0; n < all.size(); ++n) {
    const bool student = n == 2 || n == 5 || n == 9;
    EXPECT_EQ(all[n].IsInUse, student) << n;
    EXPECT_EQ(all[n].StuRefNum, student ? n * 1000 : 0) << n;
  }
}

TEST_F(StudentsTest, SummaryAndGeneralDataLeaveEachOtherAlone) {
  ASSERT_EQ(SqlSave_MoreStudents(e, {.ResidentDistrict = 625, .WslsSchool = "0100"}, 5), 0) << e.message;
  auto s = summary(5);
  s.FirstName = "Ann";
  ASSERT_EQ(SqlSave_Students(e, s, 5), 0) << e.message;
  EXPECT_EQ(summary(5).FirstName, "Ann");
  EXPECT_EQ(summary(5).Gender, ' ');
  EXPECT_EQ(summary(2).FirstName, "");
  EXPECT_EQ(general(5).ResidentDistrict, 625);
  EXPECT_EQ(general(5).MN_MigrantIndicator, 'N');
  EXPECT_EQ(general(5).GraduationPathway, 9);
  EXPECT_EQ(general(2).ResidentDistrict, 0);

  s.IsInUse = false;
  ASSERT_EQ(SqlSave_Students(e, s, 5), 0) << e.message;
  ASSERT_EQ(SqlSave_MoreStudents(e, {}, 5), 0) << e.message;
  std::int32_t rows = 0;
  StudentsTable.count(e, {}, rows);
  EXPECT_EQ(rows, 2);
  EXPECT_EQ(summary(5).StuRefNum, 0u);
}

TEST_F(StudentsTest, ATakenRecordNumberIsNotClaimedAgain) {
  EXPECT_LT(SqlInsert_Students(e, {.StuRefNum = 7}, 5), 0);
  EXPECT_EQ(SqlStateToErrorCode(e), 4);
  EXPECT_EQ(summary(5).StuRefNum, 5000u);
}

TEST_F(StudentsTest, OlderDistrictsLackColumns) {
  ASSERT_EQ(SqlSave_MoreStudents(e, {.IsLepEligible = true, .GraduationPathway = 3}, 9), 0) << e.message;
  SqlDefaultConnection.run(e, "ALTER TABLE `1718_Students` DROP COLUMN WslsSchool, DROP COLUMN GraduationPathway");
  {
    const OtherTables lastYear(2017, 0);
    std::vector<GeneralStudentRow> all;
    ASSERT_EQ(LoadFileIntoMem_GeneralStudent(e, all), 0) << e.message;
    EXPECT_EQ(all.at(9).GraduationPathway, 9);
    EXPECT_TRUE(all.at(9).IsLepEligible) << "which that year has";
  }

  sqlFault = [](std::string_view text) { return text.starts_with("ALTER"); };
  EXPECT_LT(StudentsTable.addColumns(e), 0);
  sqlFault = {};
  ASSERT_EQ(SqlSave_MoreStudents(e, {.FTE = 50, .GraduationPathway = 3}, 5), 0) << e.message;
  EXPECT_EQ(general(5).FTE, 50);
  EXPECT_EQ(general(5).GraduationPathway, 9);

  ASSERT_EQ(StudentsTable.addColumns(e), 0) << e.message;
  ASSERT_EQ(SqlSave_MoreStudents(e, {.GraduationPathway = 3}, 5), 0) << e.message;
  EXPECT_EQ(general(5).GraduationPathway, 3);
  EXPECT_EQ(general(2).GraduationPathway, 9);
}
}  // namespace
