#include "../reporting_school.h"
#include "state/iowa/iowa_commands.h"
#include "state/iowa/race_translation.h"

namespace {
class IowaYear : public ReportingSchool<Iowa> {
 protected:
  static std::vector<EnrollmentHistoryRecord> staysOf(int number) {
    std::vector<EnrollmentHistoryRecord> stays;
    EXPECT_TRUE(ReadStudentRecord_EnrollHist(number, stays));
    return stays;
  }
  void acceptImport() {
    ui.answer(
        "the 17-18 enrollment history for each student with the most recent information from the end of the 16-17",
        "Yes");
  }
};

TEST_F(IowaYear, OnlyGraduatedSeniorsWithoutACategoryGetTheRegularDiploma) {
  constexpr std::uint8_t transferred = 1, openEnrolledOut = 2, graduated = 8;
  for (const int number : {1, 2, 3, 4, 5, 6, 7, 8}) {
    Pupil made = pupil(number, "Olson", number == 4 ? 11 : 12);
    made.IsMember = number < 6 || number == 8;
    if (number == 6 || number == 7) made.stays = {{.EntryCode = 1, .ExitCode = number == 6 ? transferred : graduated}};
    if (number == 8) made.stays = {{.EntryCode = 1, .ExitCode = openEnrolledOut}, {.EntryCode = 1}};  // came back
    made.personal.GraduationDate = number == 2 ? 0 : date(5, 20, number == 5 ? 2019 : 2018);
    made.general.IA_DiplomaCategory = number == 3 ? 3 : 0;
    store(made);
  }
  ui.answer("not used until the end").answer("was assigned to 3 Seniors.");
  AssignSeniorsDiplomaCategory_IA();
  for (const auto& [number, category] : {std::pair(1, 1), {2, 0}, {3, 3}, {4, 0}, {5, 0}, {6, 0}, {7, 1}, {8, 1}})
    EXPECT_EQ(stored(number).IA_DiplomaCategory, category);
  ui.answer("not used until the end").answer("No changes were made.");
  AssignSeniorsDiplomaCategory_IA();
}

TEST_F(IowaYear, AGradeIsSharedOut) {
  for (const auto& [number, grade] : {std::pair(1, 7), {2, 8}, {3, 7}}) {
    Pupil made = pupil(number, "Olson", grade);
    made.stays = {{.EntryCode = 1, .EntryDate = date(8, 21, 2017)}};
    if (number == 3) made.IsMember = false;
    store(made);
  }
  ui.pick(2702, "7").pick(2701, 2).check([&] { EXPECT_FALSE(ui.enabled(OK)); });
  ui.pick(2701, "10 Whole Grade Sharing Out To Another District").pick(2703, 2).type(1103, "13590").click(OK);
  ui.answer("Please enter a valid school").type(1103, "1359").click(OK);
  ui.answer("All 1 students in grade 7 leave on Mon 08/21/17.", "No");
  DropAGradeCommand_IA();
  EXPECT_TRUE(stored(1).IsMember);

  ui.pick(2702, "7").pick(2703, 2).type(1103, "1359").click(OK).answer("All 1 students in grade 7", "Yes");
  ui.answer("1 students in grade 7 had an enrollment history record created for Mon 08/21/17");
  DropAGradeCommand_IA();
  EXPECT_FALSE(stored(1).IsMember);
  EXPECT_TRUE(stored(2).IsMember);
  EXPECT_FALSE(stored(3).IsLeftOutOfAttendance);  // had left before, and stays unchanged
  EXPECT_EQ(staysOf(1).back().ExitCode, 10);
  EXPECT_THAT(staysOf(1).back().DestinationLocation.str(), testing::StartsWith("1359"));
  ui.click(OK).answer("This building has no students in grade 0.").click(Cancel);
  DropAGradeCommand_IA();
}

TEST_F(IowaYear, LastYearsEnrollmentIsCarriedOverOnce) {
  const std::pair<int, int> lastYear[] = {{2, 0}, {1, 2}, {1, 8}, {1, 8}};  // entry and exit code
  for (int number = 1; number <= 4; ++number) store(pupil(number));
  {
    const OtherTables before(2016, 5);
    TestDatabase_Make({&names::Students, &names::EnrollmentHistoryV3});
    for (int number = 1; const auto& [entry, exit] : lastYear) {
      StudentsRow row{pupil(number, number == 4 ? "Renamed" : "OLSON"), pupil(number).general, number};
      ASSERT_EQ(StudentsTable.insert(errors, row), 0);
      const EnrollmentHistoryRecord stay{.ResidentDistrict = number == 3 ? 1234 : 81,
                                         .FTE = 50,
                                         .EntryCode = static_cast<std::uint8_t>(entry),
                                         .ExitCode = static_cast<std::uint8_t>(exit)};
      ASSERT_EQ(SqlWriteStudent_EnrollmentHistoryV3(errors, number++, {stay}), 0);
    }
  }
  sqlFault = [](std::string_view text) { return text.starts_with("UPDATE") && text.find("_Students") != text.npos; };
  acceptImport();
  ui.answer("");
  ImportEnrollmentHistoryPriorYear();
  EXPECT_TRUE(MemoryList[2].IsMember && staysOf(1)[0].EntryCode == 1);
  sqlFault = {};

  acceptImport();
  ui.answer("records were updated for 3 of 3 students.")
      .answer("Code was updated for 1 of 3")
      .answer("updated for 2 of 3");
  ImportEnrollmentHistoryPriorYear();
  EXPECT_EQ(
      staysOf(1)[0],
      (EnrollmentHistoryRecord{
          .ResidentDistrict = 81, .FTE = 50, .EntryCode = 2, .EntryDate = date(8, 21, 2017), .EntryType = "01835"}));
  EXPECT_EQ(staysOf(2)[0].ExitDate, date(8, 21, 2017));
  EXPECT_TRUE(!stored(2).IsMember && stored(2).IsLeftOutOfAttendance && !stored(2).IsLeftOutOfStateReports);
  EXPECT_TRUE(stored(3).IsLeftOutOfStateReports && stored(4).IsMember);
  acceptImport();
  ui.answer("updated for 0 of 2 students.");
  ImportEnrollmentHistoryPriorYear();
}

TEST_F(IowaYear, RaceLettersAreKept) {
  ui.pick(2701, 6).click(OK).click(OK);
  EXPECT_EQ(SRIPreferencesDialog(), (RaceLetters{'I', 'C', 'C', 'C', 'C'}));
  EXPECT_EQ(SRIPreferencesDialog(), (RaceLetters{'I', 'C', 'C', 'C', 'C'}));

  ui.pick(2702, 1).check([] {  // another user chooses a different one
    SqlErrorList e;
    EXPECT_EQ(SqlDefaultConnection.run(e, "UPDATE " + SqlName(names::Transcript_Carnegie) + " SET RaceCode5='H'"), 0);
  });
  ui.click(OK);
  EXPECT_EQ(SRIPreferencesDialog(), (RaceLetters{'I', 'A', 'C', 'C', 'H'}));
}
}  // namespace
