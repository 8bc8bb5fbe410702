// Tests each building's own tables (custom fields, discipline, activities) and those of the health office.
#include <gtest/gtest.h>

#include "sql/tables/Sql_Activities.h"
#include "sql/tables/Sql_CustomFields.h"
#include "sql/tables/Sql_Discipline.h"
#include "sql/tables/Sql_HealthHistory.h"
#include "support/database.h"

namespace {
class BuildingTablesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    RegisterTableNames(2017);
    RegisterBuildingTables(5, 2017);
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  SqlErrorList e;
};

TEST_F(BuildingTablesTest, ADeletedCustomFieldTakesItsValuesAlong) {
  TestDatabase_Make(
      {&names::CustomFields_TableDescriptions, &names::CustomFields_TableListing, &names::CustomFields_StudentData});
  for (const std::int16_t n : {1, 2}) {
    ASSERT_EQ(SqlSave_CustomFields_TableDescriptions(e, {.CustomFieldNum = n, .ColumnName = "Bus"}), 0) << e.message;
    ASSERT_EQ(SqlSave_CustomFields_StudentData(e, std::array<CustomFieldValue, 2>{{{n, 7, "A"}, {n, 8, "B"}}}), 0);
  }
  const std::array<CustomFieldListing, 2> listing{{{1, true, 2}, {2, true, 1}}};
  ASSERT_EQ(SqlWriteAll_CustomFields_TableListing(e, listing), 0) << e.message;
  ASSERT_EQ(SqlSave_CustomFields_StudentData(e, std::array{CustomFieldValue{1, 7, "C"}}), 0);

  const auto fields = [&] {
    std::vector<CustomFieldListing> listed;
    std::vector<CustomFieldDescription> described;
    std::vector<CustomFieldValue> values;
    const std::int64_t both[] = {1, 2};
    EXPECT_EQ(SqlFetchAll_CustomFields_TableListing(e, listed), 0);
    EXPECT_EQ(SqlFetchAll_CustomFields_TableDescriptions(e, described), 0);
    EXPECT_EQ(SqlFetch_CustomFields_StudentData(e, values, both), 0);
    return std::array{listed.size(), described.size(), values.size()};
  };
  SqlFault_EachStatement([&] { return SqlDelete_CustomFields(e, 1) == 0; },
                         [&](int) {
                           EXPECT_EQ(fields(), (std::array<std::size_t, 3>{2, 2, 4}));
                         });
  EXPECT_EQ(fields(), (std::array<std::size_t, 3>{1, 1, 2}));
  std::vector<CustomFieldValue> ann;
  ASSERT_EQ(SqlFetchByStuRefNum_CustomFields_StudentData(e, ann, 7), 0);
  EXPECT_EQ(ann, (std::vector<CustomFieldValue>{{2, 7, "A"}}));
}

TEST_F(BuildingTablesTest, DisciplineRecordsAreFoundByPeriodAndPerson) {
  TestDatabase_Make({&names::Discipline, &names::Violations});
  const auto at = [](std::int16_t day, std::int16_t hour) {
    return Date_RecordToSeconds({.year = 2017, .month = 10, .day = day, .hour = hour});
  };
  std::vector<DisciplineRec> made = {{.StuRefNum = 7, .DateAndTime = at(10, 8), .ReportingPerson = "Olson"},
                                     {.StuRefNum = 7, .DateAndTime = at(20, 15), .ReportingPerson = "Berg"},
                                     {.StuRefNum = 8, .DateAndTime = at(5, 9), .Comment2 = std::string(255, '\'')}};
  for (auto& record : made) ASSERT_EQ(SqlSaveRecord_Discipline(e, record), 0) << e.message;
  const struct {
    DisciplineQuery query;
    std::vector<int> expected;
  } cases[] = {
      {{}, {2, 0, 1}},
      {{.stuRefNum = 7, .byPerson = true}, {1, 0}},
      {{.from = at(10, 0), .to = at(20, 15)}, {0, 1}},
      {{.to = at(10, 8) - 1}, {2}},
  };
  for (const auto& [query, expected] : cases) {
    std::vector<DisciplineRec> found, wanted;
    for (const int n : expected) wanted.push_back(made[static_cast<std::size_t>(n)]);
    ASSERT_EQ(SqlFetchAll_Discipline(e, found, query), 0) << e.message;
    EXPECT_EQ(found, wanted);
  }

  Run("UPDATE `005_1718_Discipline` SET RecordNum=40000 WHERE RecordNum=" + std::to_string(made[0].RecordNum));
  made[0].ViolationCode = 5;
  EXPECT_EQ(SqlSaveRecord_Discipline(e, made[0]), 100);  // someone has deleted it
  made[0].RecordNum = 40000;
  EXPECT_EQ(SqlSaveRecord_Discipline(e, made[0]), 0);
  DisciplineRec read;
  EXPECT_EQ(SqlFetchByRecordNum_Discipline(e, read, 40000), 0);
  EXPECT_EQ(read, made[0]);
  EXPECT_EQ(SqlDelete_Discipline(e, 40000), 0);
  EXPECT_EQ(SqlFetchByRecordNum_Discipline(e, read, 40000), 100);

  DisciplineCodeNames names, stored;
  names[1] = "Fighting";
  names[99] = "Other";
  ASSERT_EQ(SqlWriteAll_Violations(e, names), 0) << e.message;
  Run("INSERT INTO `005_1718_Violations` VALUES (0,'No'),(100,'No')");
  SqlFault_EachStatement([&] { return SqlWriteAll_Violations(e, {}) == 0; },
                         [&](int) {
                           ASSERT_EQ(SqlFetchAll_Violations(e, stored, false), 0);
                           EXPECT_EQ(stored, names);
                         });
}

TEST_F(BuildingTablesTest, ActivitiesKeepTheirTies) {
  TestDatabase_Make({&names::Activities_DefsMain, &names::Activities_DefsRef, &names::Activities_YearSpecificDefs});
  const std::vector<ActivityDef> defs = {{"BB", "Basketball", {"MVP", "TC"}}, {"O'B", "Orienteering", {"TC"}}};
  const auto read = [&] {
    std::vector<ActivityDef> stored;
    EXPECT_EQ(SqlFetchAll_Activities_Defs(e, stored), 0) << e.message;
    return stored;
  };
  ASSERT_EQ(SqlWriteAll_Activities_Defs(e, defs), 0) << e.message;
  const ActivityDef renamed{"bb", "Ball", {}};
  SqlFault_EachStatement([&] { return SqlSave_Activities_Defs(e, renamed) == 0; },
                         [&](int) { EXPECT_EQ(read(), defs); });
  EXPECT_EQ(read(), (std::vector{renamed, defs[1]}));
  ASSERT_EQ(SqlWriteAll_Activities_Defs(e, std::span(&renamed, 1)), 0);
  ASSERT_EQ(SqlSave_Activities_Defs(e, {"O'B", "Again", {"TC"}}), 0);
  EXPECT_EQ(read().size(), 2u);

  const std::array<ActivityYearDef, 2> years{{{"BB", "Ann", 2016}, {"BB", "Bob", 2017}}};
  for (const auto& year : years)
    ASSERT_EQ(SqlWriteYear_Activities_YearSpecificDefs(e, year.SchoolYear, std::span(&year, 1)), 0) << e.message;
  ASSERT_EQ(SqlWriteYear_Activities_YearSpecificDefs(e, 2017, {}), 0);
  std::vector<ActivityYearDef> left;
  ASSERT_EQ(SqlFetchAll_Activities_YearSpecificDefs(e, left), 0);
  EXPECT_EQ(left, std::vector{years[0]});
}

TEST_F(BuildingTablesTest, AStudentsActivityIsOneRecordWithAllCommendations) {
  TestDatabase_Make({&names::Activities_Student});
  const std::vector<StudentActivityRec> ann = {{7, 2017, "BB", "09", {}, "Captain"},
                                               {7, 2016, "BB", "08", {"MVP", "TC"}, ""},
                                               {7, 2016, "CH", "08", {"TC"}, ""}};
  const std::vector<StudentActivityRec> bob = {{8, 2017, "bb", "12", {"MVP"}, ""}};
  ASSERT_EQ(SqlWriteStudent_Activities_Student(e, 7, ann), 0) << e.message;
  ASSERT_EQ(SqlWriteStudent_Activities_Student(e, 8, bob), 0) << e.message;
  std::vector<StudentActivityRec> read;
  ASSERT_EQ(SqlFetchByStuRefNum_Activities_Student(e, read, 7), 0) << e.message;
  EXPECT_EQ(read, ann);

  const std::vector<StudentActivityRec> roster = {{9, 2017, "BB", "10", {"TC"}, ""}};
  SqlFault_EachStatement([&] { return SqlWriteRoster_Activities_Student(e, "BB", 2017, roster) == 0; },
                         [&](int) {
                           ASSERT_EQ(SqlFetchByActivityIDAndYear_Activities_Student(e, read, "BB", 2017), 0);
                           EXPECT_EQ(read, std::vector{ann[0]});
                         });
  ASSERT_EQ(SqlFetchAll_Activities_Student(e, read), 0);
  EXPECT_EQ(read, (std::vector{ann[1], ann[2], bob[0], roster[0]}));  // "bb" has a roster of its own
}

TEST_F(BuildingTablesTest, HealthTablesOfOtherMakeCountAsEmpty) {
  TestDatabase_Make({&names::HealthHistory, &names::Immunizations});
  Run("INSERT INTO HealthHistory (StuRefNum,RecordType,FieldA) VALUES (8,13,'a'),(7,8,'b'),(7,13,'c'),(7,21,'d')");
  std::vector<HealthHistoryRec> exams;
  const std::int64_t types[] = {8, 13};
  ASSERT_EQ(SqlFetchByRecordType_HealthHistory(e, exams, types), 0) << e.message;
  ASSERT_EQ(exams.size(), 3u);
  EXPECT_EQ(exams[0].FieldA, "b");
  EXPECT_EQ(exams[2].StuRefNum, 8u);

  std::vector<ImmunizationRec> shots;
  Run("INSERT INTO Immunizations (StuRefNum,Vaccine) VALUES (7,'MMR')");
  ASSERT_EQ(SqlFetchAll_Immunizations(e, shots), 0) << e.message;
  EXPECT_EQ(shots.size(), 1u);
  Run("ALTER TABLE Immunizations DROP COLUMN Dose");
  EXPECT_EQ(SqlFetchAll_Immunizations(e, shots), 0) << e.message;
  EXPECT_TRUE(shots.empty());
  Run("DROP TABLE Immunizations");
  EXPECT_LT(SqlFetchAll_Immunizations(e, shots), 0);
}
}  // namespace
