// Tests the dialogs that edit a student's removals and stays in the district.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <sstream>

#include "platform/dates.h"
#include "platform/print.h"
#include "session/session.h"
#include "state/iowa/enrollment_history_dialogs.h"
#include "state/iowa/removal_dialog.h"
#include "state/iowa/removal_list.h"
#include "support/district.h"
#include "support/fixed_clock.h"
#include "support/ui_script.h"

namespace {
using testing::ElementsAre;
constexpr ItemId list = 2602, edit = 1062, remove = 1063, print = 1064;

class HistoriesTest : public testing::Test {
 protected:
  void SetUp() override { student.LastName = "Smith", student.FirstName = "Ann"; }
  static Seconds1904 day(int month, int day, int year) {
    return Date_RecordToSeconds(
        {static_cast<std::int16_t>(year), static_cast<std::int16_t>(month), static_cast<std::int16_t>(day)});
  }
  static std::string fileText() {
    std::ostringstream text;
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
  }
  static inline const std::string file = std::string(std::getenv("QEL_TEST_FOLDER")) + "/history";
  StudentSummaryRecord student;
  FixedClock clock{{2018, 3, 15, 9}};
  TestDistrict open;
  UiScript ui;
};

TEST_F(HistoriesTest, RemovalsAreListedByDateAndEdited) {
  std::vector<RemovalRecord> removals{{.Date = day(10, 2, 2017), .LengthInDays = 5, .IsEdServedDuringExpulsion = true}};
  ui.click(1061)
      .pick(2701, 1)
      .type(1101, "9/1")
      .type(1102, "300")
      .click(OK)
      .answer("from 0.0 to 256.0")
      .type(1102, "1.25");
  ui.type(1103, "-1").click(OK).answer("Enter the number of the incident").type(1103, "12").click(1003).click(OK);
  ui.click(1061).click(Cancel).check([&] {
    EXPECT_THAT(ui.rows(list), ElementsAre("1 | 09/01/17 | Expulsion | Other | 1.3 |   | Y | 12",
                                           "2 | 10/02/17 | Expulsion | Other | 0.5 |   | N | "));
  });
  ui.row(list, 0)
      .click(remove)
      .answer("Delete the removal of 09/01/17?", "Yes")
      .system("print", "text")
      .system("file", file)
      .click(print)
      .click(OK)
      .click(OK);
  EXPECT_TRUE(EditRemovalsDialog(removals, student));
  const std::vector<RemovalRecord> left = removals;
  ui.row(list, 0).click(remove).answer("Delete the removal of 10/02/17?", "No").click(remove).answer("", "Yes");
  ui.click(Cancel).answer("Save changes?", "No");
  EXPECT_FALSE(EditRemovalsDialog(removals, student));
  EXPECT_EQ(removals, left);
  EXPECT_EQ(fileText(),
            "Smith\tAnn\rDate\tType\tReason\tNumber of Days\tWeapon\tInjury\tReceived Services\r"
            "10/02/17\tE Expulsion\tN Other\t0.5\t  Not applicable\tN\tY\r");
}

TEST_F(HistoriesTest, ThirtyRemovalsAreTheMost) {
  std::vector<RemovalRecord> removals(MaxRemovals);
  ui.click(1061).answer("A maximum of 30 Removals are allowed per student.").click(OK);
  EditRemovalsDialog(removals, student);
  EXPECT_EQ(removals.size(), MaxRemovals);
}

TEST_F(HistoriesTest, ARemovalHasADayWithoutATime) {
  RemovalRecord removal{.Date = Date_Now()}, undated;
  ui.type(1102, "").click(OK).click(OK).answer("Enter the date").type(1101, "3/15").click(OK);
  EXPECT_TRUE(EditARemovalDialog(removal));
  EXPECT_TRUE(EditARemovalDialog(undated));
  EXPECT_EQ(removal, (RemovalRecord{.Date = day(3, 15, 2018), .LengthInDays = 0}));
  EXPECT_EQ(undated.Date, removal.Date);
}

TEST_F(HistoriesTest, APageWithoutRemovalsHasItsHeadings) {
  std::vector<RemovalRecord> none;
  ui.system("print", "all").click(print).click(OK);
  ui.system("print", "text").system("file", file + "/no/folder").click(print).click(OK);
  ui.answer("IO Error. Error creating TEXT file.").click(OK);
  EXPECT_FALSE(EditRemovalsDialog(none, student));
  EXPECT_THAT(ui.printed, ElementsAre(ElementsAre(
                              ReportHeaderLine() + " | Removal History for Smith, Ann", "Number of | Weapon | Unsafe",
                              "# | Date | Type of removal | Reason for removal | Days removed | Type | Injury | "
                              "Choice")));
}

class StaysTest : public HistoriesTest {
 protected:
  void SetUp() override {
    HistoriesTest::SetUp();
    StateSelector = Iowa;
  }
  void TearDown() override { StateSelector = Minnesota; }
  std::vector<EnrollmentHistoryRecord> stays{
      {.FTE = 100, .EntryCode = 1, .ExitCode = 5, .EntryDate = day(9, 5, 2017), .ExitDate = day(12, 1, 2017)},
      {.ResidentDistrict = 27, .FTE = 50, .EntryCode = 2, .EntryDate = day(1, 8, 2018)}};
};

TEST_F(StaysTest, FieldsAreChecked) {
  const auto shows = [&](ItemId item, const char* text) { ui.check([=, this] { EXPECT_EQ(ui.text(item), text); }); };
  ui.row(list, 1).click(edit).type(1101, "").click(OK).answer("Enter a date").type(1101, "09/05");
  ui.type(1106, "1.005").click(1107).answer("from 0.00 to 1.00").type(1106, "0.555");
  ui.type(1105, "1a")
      .click(1107)
      .answer("from 0 to 99")
      .type(1105, "12")
      .type(1112, "123")
      .click(OK)
      .answer("Please enter a valid district code.");
  ui.type(1112, "0027").pick(2702, 3).answer("Please use the Drop Students screen to specify an Exit Code.");
  shows(2702, "0 Not Applicable");
  ui.type(1102, "soon").click(OK).answer("Please use the Drop Students screen to establish an Exit Date.");
  ui.pick(2703, 2).type(1103, "002").pick(2703, 3).click(OK).answer("or other valid destination location code.");
  ui.pick(2703, 1), shows(1103, "");
  ui.click(OK).click(OK);
  EXPECT_TRUE(EditEnrollmentHistoryDialog(stays, student));
  EXPECT_EQ(student.County, 12);
  EXPECT_EQ(stays[1], (EnrollmentHistoryRecord{.ResidentDistrict = 27,
                                               .ResidentCounty = 12,
                                               .FTE = 55,
                                               .EntryCode = 2,
                                               .EntryDate = day(9, 5, 2017),
                                               .AccountableDistrict = "00270000"}));
}

TEST_F(StaysTest, TheOnlyOneBeginsWhenAttendanceSays) {
  stays.erase(stays.begin());
  const auto firstDay = [&](const auto& shown) { return shown.size() == 1 ? day(1, 8, 2018) : 0; };
  ui.row(list, 0).key("Return").type(1101, "1/9").click(OK).answer("from 01/08/18").click(OK);
  ui.check([&] { EXPECT_THAT(ui.rows(list), ElementsAre(testing::HasSubstr("1 | 01/08/18"))); }).click(OK);
  EditEnrollmentHistoryDialog(stays, student, firstDay);
}

TEST_F(StaysTest, OnlySomeExitsAskAboutServices) {
  stays[0].ReceivedEducationalService = 1, stays[0].AccountableDistrict = "0027";
  stays[0].ExitDate = day(6, 1, 2039);  // 06/01/39 would be 1939
  EnrollmentHistoryRecord expected = stays[0];
  expected.ExitCode = 1, expected.ReceivedEducationalService = 0, expected.AccountableDistrict = "00270000";
  ui.doubleClick(list, 0).check([&] { EXPECT_TRUE(ui.enabled(2710)); }).pick(2702, "1 Transferred").check([&] {
    EXPECT_FALSE(ui.enabled(2710));
    EXPECT_EQ(ui.text(2710), "99 Not applicable");
  });
  ui.click(OK).check([&] { EXPECT_FALSE(ui.enabled(edit)); }).click(OK);
  EXPECT_TRUE(EditEnrollmentHistoryDialog(stays, student));
  EXPECT_EQ(stays[0], expected);
}

TEST_F(StaysTest, TheyAreOrderedAndDeleted) {
  ui.row(list, 0).click(1065).click(1066).click(1066).row(list, 0).click(edit).pick(2701, 3).click(OK);
  ui.row(list, 1).click(remove).answer("Delete the enrollment from 09/05/17 to 12/01/17?", "Yes").click(OK);
  const auto stored = stays;
  EXPECT_TRUE(EditEnrollmentHistoryDialog(stays, student));
  EXPECT_EQ(ui.beeps(), 2);
  ASSERT_EQ(stays.size(), 1u);
  EXPECT_EQ(stays[0].ResidentDistrict, 27);
  EXPECT_EQ(stays[0].EntryCode, 3);

  stays = stored;
  student.County = 36;
  ui.row(list, 0).click(edit).type(1105, "12").click(OK).click(OK);
  EXPECT_TRUE(EditEnrollmentHistoryDialog(stays, student));
  EXPECT_EQ(student.County, 36);  // an earlier stay's county is not where the student lives
  ui.row(list, 0).click(remove).answer("", "Yes").click(Cancel).answer("Save changes?", "No");
  EXPECT_FALSE(EditEnrollmentHistoryDialog(stays, student));
  EXPECT_EQ(stays.size(), 2u);
}

TEST_F(StaysTest, TheyArePrintedAndWritten) {
  Print_SetShift(4);  // the narrowest page there is
  stays[0].DestinationCode = 1, stays[0].DestinationLocation = "0063", stays[0].EntryType = "01822";
  ui.system("print", "all").click(print).click(OK);
  ui.system("print", "text").system("file", file).click(print).click(OK).click(OK);
  EXPECT_FALSE(EditEnrollmentHistoryDialog(stays, student));
  Print_SetShift(0);
  EXPECT_THAT(
      ui.printed,
      ElementsAre(ElementsAre(
          ReportHeaderLine() + " | Enrollment History for Smith, Ann",
          "Entry | Resident | Fstr | Service | S/F | CPI | Nonpublic | Account | Exit | Destination | Rec | IEP | JR",
          "# | Date | Code | Type | Dist | Cty | FTE | Care | Pr/Fac | Type | DuEn | School # | District | Date | Code "
          "| "
          "Code | Loc | Srv | Lev | SR",
          "1 | 09/05/17 | 1 Enrolled | 01822 | 0 | 0 | 1.00 | 0 | 99 | 99 | 12/01/17 | 5 Expelled | "
          "1 Iowa public district | 00630000 | 99 | 99 | N",
          "2 | 01/08/18 | 2 Open-Enrolled In | 27 | 0 | 0.50 | 0 | 99 | 99 | 99 Not applicable | 99 | 99 | N")));
  EXPECT_EQ(
      fileText(),
      "Smith\tAnn\r"
      "Entry Date\tEntry Code\tResident District\tResident County\tFTE\tFoster Care\tService Provider or Facility\t"
      "Service or Facility Type\tCPI Dual Enrollment\tNonpublic School Number\tAccountable District\tExit Date\t"
      "Exit Code\tDestination Code\tDestination Location\tReceivedEducational Services\r"
      "09/05/17\t1 Enrolled\t0\t0\t1.00\t0 No\t\t99 Not Applicable\t99 Not Applicable\t\t\t12/01/17\t5 Expelled\t"
      "1 Iowa public district\t00630000\t99 Not applicable\r"
      "01/08/18\t2 Open-Enrolled In\t27\t0\t0.50\t0 No\t\t99 Not Applicable\t99 Not Applicable\t\t\t\t\t"
      "99 Not applicable\t\t99 Not applicable\r");
}
}  // namespace
