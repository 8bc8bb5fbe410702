#pragma once
// Three students with everything that Edit Student Data knows about them, in all tables, for each state.
#include <gtest/gtest.h>

#include <map>

#include "session/admin_info.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/records/contacts.h"
#include "students/records/student_records.h"
#include "support/database.h"
#include "support/district.h"
#include "support/students.h"

class EditedStudentFixture : public testing::Test {
 protected:
  using Tables = std::map<std::string, std::vector<std::string>>;

  void SetUp() override {
    TestDatabase_Open();
    for (TableName* table : studentTables) TestDatabase_Make({table});
    TestDatabase_Make({&names::DayNames, &names::Attendance, &names::AttCodes, &names::AttLastLocation,
                       &names::MealPrices_PricingGroups});
    for (const int building : {5, 12, 0})
      for (TableName* table : {&names::SysInfo_Teachers, &names::SysInfo_Rooms, &names::SysInfo_SchoolData}) {
        const TableName::Switch ofBuilding(*table, table->made(2017, building));
        TestDatabase_Make({table});
      }
    SessionPrivileges.StudentGeneralData = 1;
    addStudent(1, "Smith", "Ann");
    addStudent(2, "Adams", "Jo");
    addStudent(3, "Smythe", "Cy");
    ASSERT_TRUE(WriteContact({.FamRefNum = 9,
                              .Title = "Mrs.",
                              .FirstName = "Eve",
                              .LastName = "Smith",
                              .Address = "12 Main St",
                              .City = "Ely",
                              .State = "MN",
                              .Zip = "55731"}));
    ASSERT_TRUE(RefreshMemoryList());
    MemList_Put(StrangersNumber, *TestStranger(MemoryList[1]));
  }
  void TearDown() override {
    MemList_Set({});
    SessionPrivileges = {};
    StateSelector = Minnesota;
  }

  void addStudent(int n, const char* last, const char* first) {
    StudentSummaryRecord s;
    s.LastName = last, s.FirstName = first, s.MiddleName = "Marie", s.Grade = 5, s.DbBuildingNumber = 5;
    s.StudentID = 100 + n, s.StuRefNum = 7'000'000 + static_cast<std::uint32_t>(n), s.IsInUse = s.IsMember = true;
    s.Gender = 'F', s.BirthYear = 1917, s.BirthMonth = 3, s.BirthDate = 5, s.EnrollmentType = 1, s.Race = 5;
    s.LockerNumber = "A12", s.LepPart = 1, s.EllPlacementDate = day, s.HomeLanguage = 11, s.PrimaryDisability = 3;
    GeneralStudentRow g{.ResidentDistrict = 1,
                        .AttendingDistrict = 1,
                        .BuildingNumber = 50,
                        .TransportationDistrictNumber = 1,
                        .MN_TitleOneParticipation = 'Y',
                        .MN_MigrantIndicator = 'N',
                        .NativeLanguage = "eng",
                        .IepValue = 1,
                        .IepDate = day,
                        .EducationEnvironment = 2,
                        .SD_MultipleDisability1 = 2,
                        .TestStatus = 1,
                        .ThirdParty = 1,
                        .PayerType = 1,
                        .Program1 = "12",
                        .GraduationPathway = 1};
    for (auto* proficiency :
         {&g.PerkinsProgram1_OccuaptionalProficiencyIndicator, &g.PerkinsProgram2_OccuaptionalProficiencyIndicator,
          &g.PerkinsProgram3_OccuaptionalProficiencyIndicator, &g.PerkinsProgram4_OccuaptionalProficiencyIndicator})
      *proficiency = 2;
    StudentContactRef ref{.Comments = "Likes \x93music\x94",
                          .EntryDateDistrict = day,
                          .BirthCountry = "MX",
                          .EthnicityWhite = 2,
                          .Password = "secret"};
    ref.Slots[0] = {
        .FamRefNum = 9, .IsUsed = true, .IsIncludeInReports = true, .RecordType = 1, .Description = "Mother"};
    ref.Slots[4] = {.FamRefNum = 9, .IsUsed = true, .IsIncludeInMailings = true, .RecordType = 4};
    ASSERT_TRUE(WriteStudentRecord_Summary(n, s) && WriteStudentRecord_GeneralData(n, g) &&
                WriteStudentContactRef(s.StuRefNum, ref) &&
                WriteStudentRecord_Removals(n, {{.Date = day}, {.Date = 2 * day}}) &&
                WriteStudentRecord_Incidents(
                    n, {{.Date = day, .Year = 2018, .PrimaryIncidentType = "DG", .SecondaryIncidentType = "XX"}}) &&
                WriteStudentRecord_ProgramFacts(n, {{.Type = 102, .BeginningDate = day}}) &&
                WriteStudentRecord_EnrollHist(n, {{.FTE = 100, .EntryCode = 1, .EntryDate = day, .FosterCare = 1}}) &&
                WriteStudentRecord_EarlyEducation(n, {{.RegistrationDate = day}}));
  }

  Tables stored() {
    Tables tables;
    for (const TableName* name : studentTables) {
      std::vector<TableCore::Values> rows;
      EXPECT_EQ(TableOf(*name)->readValues(e, {}, rows), 0) << e.message;
      for (const auto& row : rows) {
        std::string text;
        for (const Value& v : row)
          text += std::to_string(v.i) + Fmt(" %g ", v.d) + std::to_string(v.t) + " " + v.s + "|";
        tables[name->text()].push_back(text);
      }
      std::ranges::sort(tables[name->text()]);
    }
    return tables;
  }

  static constexpr Seconds1904 day = 3'587'500'800 / 86400 * 86400;
  const std::vector<TableName*> studentTables = {
      &names::Students,           &names::StuContactRef,       &names::StuContactRefOther, &names::Contacts,
      &names::Removals,           &names::Incidents_WI,        &names::Removals_WI,        &names::ProgramsFact,
      &names::EarlyEducation,     &names::EnrollmentHistoryV3, &names::StudentLunch,       &names::ScheduleGrades,
      &names::ScheduleGradesOther};
  TestDistrict district;
  SqlErrorList e;
};
