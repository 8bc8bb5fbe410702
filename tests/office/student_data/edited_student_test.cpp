#include "office/student_data/edited_student.h"

#include "office/student_data/edited_student_fixture.h"
#include "students/records/district_defaults.h"
#include "students/records/new_student.h"
#include "support/ui_script.h"

namespace {
class EditedStudentTest : public EditedStudentFixture {
 protected:
  void SetUp() override {
    EditedStudentFixture::SetUp();
    TestDatabase_Open(other);
    SqlDefaultConnection.setLockWait(e, 0);
    SqlErrorList ignored;
    other.setLockWait(ignored, 0);
  }
  bool otherUser(const std::string& statement) {
    SqlErrorList failure;
    return other.run(failure, statement) == 0;
  }
  // Lets each statement fail in turn, from the first one that has to be told.
  static void eachFault(int first, const std::function<void()>& save, bool isNew = false) {
    bool failed = true;
    for (int n = first; failed && !HasFailure(); ++n) {
      SCOPED_TRACE(n);
      UiScript ui;
      int left = n;
      failed = false;
      sqlFault = [&](std::string_view text) {
        if (isNew && text.find("SAVEPOINT") != text.npos) return false;  // it doesn't tell which record it is for
        if (text.starts_with("ROLLBACK") || text.starts_with("SET SESSION") || text.find("_LOCK(") != text.npos ||
            --left != 0)
          return false;
        ui.answer("");
        if (isNew && text.find("`ResidentDistrict`=") != text.npos) ui.answer("some student data in the GENDATA file.");
        if (isNew && text.find("StudentLunch") != text.npos) ui.answer("some student data in the STU_LUNCH file.");
        return failed = true;
      };
      save();
      sqlFault = {};
    }
  }
  const std::string rename = "UPDATE `1718_Students` SET LockerNumber='Z9' WHERE QELRecordNumber=1";
  Connection other;
};

// Something of every record that a state has.
void change(StudentRecords& r) {
  r.LastName = "Olson";
  r.FTE = 50;
  r.Slots[1] = {.FamRefNum = 9, .IsUsed = true};
  r.Comments = "Moved";
  if (!r.removals.empty()) r.removals.pop_back();
  r.incidents.clear();
  r.programFacts.clear();
  r.enrollment.clear();
  r.earlyEducation.clear();
}

TEST_F(EditedStudentTest, SavesEverythingOrNothingInEveryState) {
  for (const int state : {1, 2, 4, 5, 6}) {
    SCOPED_TRACE(state);
    StateSelector = static_cast<std::int16_t>(state);
    const Tables before = stored();
    auto s = LoadStudent(1);
    ASSERT_TRUE(s && HoldStudent(*s));
    const StudentRecords original = s->now;
    StudentRecords edited = original;
    change(edited);
    int refused = 0;
    eachFault(2, [&] {
      s->now = edited;
      const bool saved = SaveStudent(*s);
      sqlFault = {};
      EXPECT_EQ(s->now, edited);
      EXPECT_EQ(IsChanged(*s), !saved);
      EXPECT_EQ(MemoryList[1].LastName, saved ? "Olson" : "Smith");
      if (saved) {
        s = LoadStudent(1);
        EXPECT_EQ(s->now, edited);
        s->now = original;
        EXPECT_TRUE(SaveStudent(*s));
      }
      refused += !saved;
      LeaveStudent(*s);
      EXPECT_EQ(stored(), before);
    });
    EXPECT_GT(refused, 10);
  }
}

TEST_F(EditedStudentTest, OneUserChangesAStudentWhomOthersOnlySee) {
  UiScript ui;
  auto s = LoadStudent(1);
  EXPECT_TRUE(otherUser("UPDATE `1718_Students` SET LockerNumber='A12' WHERE QELRecordNumber=1"));
  EXPECT_TRUE(HoldStudent(*s));
  EXPECT_FALSE(otherUser(rename));
  EXPECT_TRUE(otherUser("UPDATE `1718_Students` SET LockerNumber='Z9' WHERE QELRecordNumber=2"));
  EXPECT_FALSE(otherUser("UPDATE StuContactRefOther SET Comments='' WHERE StuRefNum=7000001"));
  for (const char* neighbour : {"7000000,9", "7000002,0"})  // gets another contact
    EXPECT_TRUE(otherUser(Fmt("INSERT INTO StuContactRef (StuRefNum,FamilyNumber) VALUES (%s)", neighbour)));
  LeaveStudent(*s);
  EXPECT_TRUE(otherUser("START TRANSACTION") && otherUser(rename));
  s = LoadStudent(1);
  ui.answer("Another user has it open");
  EXPECT_FALSE(HoldStudent(*s));
  EXPECT_EQ(s->now.LockerNumber, "A12");
  EXPECT_TRUE(otherUser("COMMIT"));
  EXPECT_FALSE(IsAsStored(*s));
  s = LoadStudent(1);
  EXPECT_EQ(s->now.LockerNumber, "Z9");
  SessionPrivileges.StudentGeneralData = 2;
  ui.answer("read-only privileges");
  EXPECT_FALSE(HoldStudent(*s));
}

TEST_F(EditedStudentTest, WhatAnotherDeskDoesToAListMeanwhileStays) {
  constexpr Seconds1904 typed = day + 3 * 86400;
  const std::string removals = SqlName(names::Removals), incidents = SqlName(names::Incidents_WI);
  UiScript ui;
  auto s = LoadStudent(1);
  EXPECT_TRUE(IsAsStored(*s));
  s->now.removals.erase(s->now.removals.begin());
  s->now.removals.push_back({.Date = typed});
  EXPECT_TRUE(otherUser("INSERT INTO " + removals + " (StuRefNum,Date) VALUES (7000001,'2017-12-24')"));
  EXPECT_FALSE(IsAsStored(*s));
  EXPECT_TRUE(SaveStudent(*s));
  s = LoadStudent(1);
  EXPECT_EQ(s->now.removals.size(), 3U);
  s->now.removals.clear();
  EXPECT_TRUE(otherUser("UPDATE " + removals + " SET LengthInDays=30 WHERE Date='2017-12-24'"));
  ui.answer("Someone else has changed this student's removals meanwhile.", "No");
  EXPECT_TRUE(SaveStudent(*s));
  s = LoadStudent(1);
  ASSERT_EQ(s->now.removals.size(), 1U);
  EXPECT_EQ(s->now.removals[0].LengthInDays, 30);
  s->now.removals.clear();
  EXPECT_TRUE(otherUser("UPDATE " + removals + " SET LengthInDays=40 WHERE Date='2017-12-24'"));
  ui.answer("Someone else has changed this student's removals meanwhile.", "Yes");
  EXPECT_TRUE(SaveStudent(*s));

  s = LoadStudent(1);
  EXPECT_TRUE(s->now.removals.empty());
  s->now.removals = {{.Date = day}, {.Date = typed}};
  EXPECT_TRUE(SaveStudent(*s));
  s = LoadStudent(1);
  s->now.removals = {{.Date = day, .LengthInDays = 50}};
  const std::string hers = " WHERE StuRefNum=7000001 ORDER BY Date DESC LIMIT 1";
  EXPECT_TRUE(otherUser("DELETE FROM " + removals + hers));
  EXPECT_TRUE(otherUser("UPDATE " + removals + " SET LengthInDays=30" + hers));
  EXPECT_TRUE(otherUser("INSERT INTO " + removals + " (StuRefNum,Date) VALUES (7000001,'2017-08-01')"));
  ui.answer("Someone else has changed this student's removals meanwhile.", "Yes");
  EXPECT_TRUE(SaveStudent(*s));
  s = LoadStudent(1);
  ASSERT_EQ(s->now.removals.size(), 2U);
  EXPECT_EQ(s->now.removals[1], (RemovalRecord{.Date = day, .LengthInDays = 50}));

  StateSelector = Wisconsin;
  s = LoadStudent(1);
  s->now.incidents.push_back({.Date = typed});
  EXPECT_TRUE(otherUser("INSERT INTO " + incidents + " (StuRefNum,IncidentID) VALUES (7000001,2)"));
  EXPECT_TRUE(SaveStudent(*s));
  EXPECT_EQ(LoadStudent(1)->now.incidents.size(), 3U);

  StateSelector = Iowa;
  s = LoadStudent(1);
  const std::size_t stays = s->now.enrollment.size();
  s->now.enrollment.push_back({.EntryCode = 1, .EntryDate = typed});
  EXPECT_TRUE(otherUser(Fmt("INSERT INTO %s (StuRefNum,SequenceID,EntryCode,EntryDate) VALUES (7000001,9,2,%u)",
                            SqlName(names::EnrollmentHistoryV3).c_str(), typed)));
  ui.answer("Someone else has changed this student's enrollment history meanwhile.", "No");
  EXPECT_TRUE(SaveStudent(*s));
  EXPECT_EQ(LoadStudent(1)->now.enrollment.size(), stays + 1);
}

TEST_F(EditedStudentTest, AfterALostConnectionNobodyIsOverwritten) {
  UiScript ui;
  auto s = LoadStudent(1);
  s->now.LastName = "Olson";
  TestDatabase_KillConnection(SqlDefaultConnection);
  EXPECT_TRUE(SaveStudent(*s));
  s = LoadStudent(1);
  s->now.LastName = "Nelson";
  TestDatabase_KillConnection(SqlDefaultConnection);
  EXPECT_TRUE(otherUser(rename));
  EXPECT_TRUE(SaveStudent(*s));
  s = LoadStudent(1);
  EXPECT_EQ(s->now.LastName, "Nelson");
  EXPECT_EQ(s->now.LockerNumber, "Z9");
  s->now.LockerNumber = "A1";
  s->now.FirstName = "Eve";
  TestDatabase_KillConnection(SqlDefaultConnection);
  EXPECT_TRUE(otherUser("UPDATE `1718_Students` SET LockerNumber='B2'"));
  ui.answer("Someone else has changed this student's data meanwhile.", "No");
  EXPECT_TRUE(SaveStudent(*s));
  s = LoadStudent(1);
  EXPECT_EQ(s->now.FirstName, "Eve");
  EXPECT_EQ(s->now.LockerNumber, "B2");

  s->now.Comments = "Allergic to nuts";
  TestDatabase_KillConnection(SqlDefaultConnection);
  EXPECT_TRUE(otherUser("UPDATE StuContactRef SET Description='Aunt' WHERE FamilyNumber=1"));
  EXPECT_TRUE(SaveStudent(*s));
  s = LoadStudent(1);
  EXPECT_EQ(s->now.Comments, "Allergic to nuts");
  EXPECT_EQ(s->now.Slots[0].Description, "Aunt");

  s->now.BirthMonth = 7;  // a date of which both have typed a part is nobody's
  TestDatabase_KillConnection(SqlDefaultConnection);
  EXPECT_TRUE(otherUser("UPDATE `1718_Students` SET BirthDate=21"));
  ui.answer("Someone else has changed this student's data meanwhile.", "Yes");
  const int birthDate = s->now.BirthDate;
  EXPECT_TRUE(SaveStudent(*s));
  s = LoadStudent(1);
  EXPECT_EQ(s->now.BirthMonth, 7);
  EXPECT_EQ(s->now.BirthDate, birthDate);

  BuildingSelectedFlags = {1, 1, 1};  // at the district, where he is still shown
  s->now.Homeroom = 7;
  TestDatabase_KillConnection(SqlDefaultConnection);
  EXPECT_TRUE(otherUser("UPDATE `1718_Students` SET DbBuildingNumber=12"));
  ui.answer("and one of you the building");
  EXPECT_FALSE(SaveStudent(*s));
  EXPECT_NE(LoadStudent(1)->now.Homeroom, 7);
}

TEST_F(EditedStudentTest, NewStudentsGetNumbersOfTheirOwn) {
  const Tables before = stored();
  EditedStudent s = NewStudent();
  EXPECT_FALSE(IsChanged(s));
  EXPECT_EQ(s.now.Grade, 5);  // the school's lowest
  s.now.LastName = "New", s.now.Gender = 'M', s.now.Grade = 5;
  EXPECT_EQ(stored(), before);
  // Meanwhile another desk has taken the record number and the student number, and a deleted student had number 5.
  EXPECT_TRUE(
      otherUser("INSERT INTO `1718_Students` (QELRecordNumber,StuRefNum,StudentID,IsInUse) VALUES (4,99,100,1)"));
  EXPECT_TRUE(otherUser("INSERT INTO StuContactRefOther (StuRefNum) VALUES (" +
                        std::to_string(5'189'000 + DistrictNumber) + ")"));
  const Tables withOthers = stored();
  const StudentRecords typed = s.now;
  eachFault(
      1,
      [&] {
        if (SaveStudent(s)) return;
        sqlFault = {};
        EXPECT_TRUE(s.isNew() && s.now == typed);
        EXPECT_EQ(stored(), withOthers);
        EXPECT_EQ(MemList_CountInBuilding(), 3);
      },
      true);
  EXPECT_EQ(s.recordNumber, 6);
  EXPECT_EQ(s.now.StudentID, 104);
  EXPECT_EQ(s.now.refNum(), 6'189'000u + static_cast<unsigned>(DistrictNumber));
  EXPECT_EQ(MemoryList[6].LastName, "New");
}

TEST_F(EditedStudentTest, AChildWhomAnotherDeskHasEnteredIsAskedAbout) {
  sqlFault = [this, isEntered = false](std::string_view text) mutable {  // in the same instant
    if (text.find("GET_LOCK") != text.npos && !std::exchange(isEntered, true))
      EXPECT_TRUE(
          otherUser("INSERT INTO `1718_Students` "
                    "(QELRecordNumber,StuRefNum,StudentID,LastName,FirstName,BirthYear,BirthMonth,BirthDate,"
                    "IsInUse) VALUES (4,99,144,'Nunez','Jose',2008,3,5,1)"));
    return false;
  };
  EditedStudent s = NewStudent();
  s.now.LastName =
      "NU\xD1"
      "EZ",
  s.now.FirstName = "Jose", s.now.Gender = 'M';
  s.now.BirthYear = 2008, s.now.BirthMonth = 3, s.now.BirthDate = 5;
  UiScript ui;
  ui.answer("this date of birth: number 144", "No");
  EXPECT_FALSE(SaveStudent(s));
  ui.answer("this date of birth: number 144", "Yes");
  EXPECT_TRUE(SaveStudent(s));
  for (const bool isThere : {false, true}) {
    s = NewStudent();
    s.now.LastName = "Nunez", s.now.FirstName = "Jose", s.now.Gender = 'M';
    if (isThere) ui.answer("Jose Nunez without a date of birth", "Yes");
    EXPECT_TRUE(SaveStudent(s));
  }
  sqlFault = {};
}

TEST_F(EditedStudentTest, ARecordNumberThatIsTakenAtTheLastMomentOrWasDeletedIsPassedOver) {
  SqlErrorList e;
  EXPECT_EQ(SqlSave_Students(e, {}, 2), 0);
  EditedStudent s = NewStudent();
  s.now.LastName = "New", s.now.Gender = 'M';
  bool taken = false;
  sqlFault = [&](std::string_view text) {
    if (text.starts_with("INSERT INTO `1718_Students`") && !std::exchange(taken, true))
      otherUser("INSERT INTO `1718_Students` (QELRecordNumber,StuRefNum) VALUES (4,99)");
    return false;
  };
  EXPECT_TRUE(SaveStudent(s));
  sqlFault = {};
  EXPECT_EQ(s.recordNumber, 5);
}

TEST_F(EditedStudentTest, WhileNumbersAreBeingChangedNobodyGetsOne) {
  UiScript ui;
  EditedStudent s = NewStudent();
  s.now.LastName = "New", s.now.Gender = 'M';
  const Tables before = stored();
  sqlFault = [](std::string_view text) { return text.find("GET_LOCK") != text.npos; };
  ui.answer("Another user is changing student numbers.");
  EXPECT_FALSE(SaveStudent(s));
  sqlFault = {};
  EXPECT_EQ(stored(), before);
  EXPECT_TRUE(SaveStudent(s));
}

TEST_F(EditedStudentTest, TwoDesksDontGiveTwoStudentsTheSameReferenceNumber) {
  UiScript ui;
  auto s = LoadStudent(1);
  s->now.setRefNum(77);
  ASSERT_TRUE(otherUser("UPDATE `1718_Students` SET StuRefNum=77 WHERE QELRecordNumber=3"));
  const Tables before = stored();
  ui.answer("This Reference # is already in use.");
  EXPECT_FALSE(SaveStudent(*s));
  EXPECT_EQ(stored(), before);
  s->now.setRefNum(78);
  EXPECT_TRUE(SaveStudent(*s));
}

TEST_F(EditedStudentTest, WisconsinsDependentValuesAreClearedAtLoad) {
  ASSERT_TRUE(otherUser("UPDATE `1718_Students` SET PrimaryDisability=0,PayerDistrictNum=7"));
  for (const auto& [state, kept] : {std::pair{Wisconsin, 0}, {SouthDakota, 1}}) {
    StateSelector = static_cast<std::int16_t>(state);
    auto s = LoadStudent(1);
    EXPECT_EQ((std::array<int, 3>{s->now.EducationEnvironment, s->now.SD_MultipleDisability1, s->now.PayerDistrictNum}),
              (std::array{2 * kept, 2 * kept, 7 * kept}));
    EXPECT_FALSE(IsChanged(*s));
    LeaveStudent(*s);
  }
}

TEST_F(EditedStudentTest, NumbersAtTheirLimits) {
  UiScript ui;
  const auto district = std::exchange(DistrictNumber, 123);
  std::uint32_t number = 0;
  for (const auto& [recordNumber, expected] : {std::pair{1, 1'189'123u}, {4290, 188'123u}, {42'899, 4'289'180'123u}})
    EXPECT_TRUE(NewStudentRefNum(recordNumber, number) && number == expected) << number;
  ui.answer("more than 38610 students");
  EXPECT_FALSE(NewStudentRefNum(42'900, number));
  DistrictNumber = district;
  EXPECT_TRUE(otherUser("UPDATE `1718_Students` SET StudentID=662+QELRecordNumber") && RefreshMemoryList());
  EXPECT_EQ(NewStudentNumber(5), 667);
}

TEST_F(EditedStudentTest, OneValueFollowsAnother) {
  StudentRecords before, now;
  const auto edit = [&](auto change) {
    before = now;
    change(now);
    FollowChanges(before, now);
  };
  edit([](auto& r) { r.SpecialEducationDate = day; });
  EXPECT_TRUE(now.IsSpecialEducation);
  edit([](auto& r) { r.IsSpecialEducation = false; });
  EXPECT_EQ(now.SpecialEducationDate, 0u);
  for (const auto& [state, exited] : {std::pair{Iowa, 4}, {Wisconsin, 6}, {Minnesota, 1}}) {
    StateSelector = state;
    edit([](auto& r) { r.EllExitDate = day; });
    EXPECT_EQ(now.LepPart, exited);
    edit([](auto& r) { r.EllExitDate = 0; });  // typed by mistake
    EXPECT_EQ(now.LepPart, 0);
    edit([](auto& r) { r.EllExitDate = day; });
    edit([](auto& r) { r.LepPart = 0; });
    EXPECT_EQ(now.EllExitDate, 0u);
    edit([](auto& r) { r.LepPart = 3; });
    edit([](auto& r) { r.EllExitDate = day; });
    edit([](auto& r) { r.EllExitDate = 0; });
    EXPECT_EQ(now.LepPart, 3);  // as the user has chosen it
    edit([](auto& r) { r.LepPart = 0; });
  }
  edit([](auto& r) { r.Migrant = 1, r.MigrantDate = day; });
  edit([](auto& r) { r.Migrant = 0; });
  EXPECT_EQ(now.MigrantDate, 0u);
  StateSelector = Iowa;
  edit([](auto& r) { r.IepDate = day; });
  EXPECT_EQ(now.IepValue, 0);
  edit([](auto& r) { r.IepValue = 3; });
  edit([](auto& r) { r.IepValue = 0; });
  EXPECT_EQ(now.IepDate, day);
  StateSelector = Wisconsin;
  edit([](auto& r) { r.PayerType = PayedByOtherDistrict, r.PayerDistrictNum = 7; });
  EXPECT_EQ(now.PayerDistrictNum, 7);
  edit([](auto& r) { r.PayerType = 1; });
  EXPECT_EQ(now.PayerDistrictNum, 7);  // until the save
}

TEST_F(EditedStudentTest, WisconsinsDependentValuesGoWithTheSaveAndNotBefore) {
  StateSelector = Wisconsin;
  UiScript ui;
  auto s = LoadStudent(1);
  const auto choose = [&](std::uint8_t disability) {
    const StudentRecords before = s->now;
    s->now.PrimaryDisability = disability;
    FollowChanges(before, s->now);
  };
  choose(0);
  ui.answer("Ed Environment\nSecondary disabilities", "Cancel");
  EXPECT_FALSE(SaveStudent(*s));
  choose(2);
  EXPECT_TRUE(s->now.EducationEnvironment == 2 && s->now.SD_MultipleDisability1 == 2);
  ui.answer("can not also be a secondary disability");
  EXPECT_FALSE(SaveStudent(*s));
  choose(0);
  ui.answer("does not apply", "OK");
  EXPECT_TRUE(SaveStudent(*s));
  EXPECT_EQ(s->stored.SD_MultipleDisability1, 0);
}
}  // namespace
