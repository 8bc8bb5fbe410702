// Removals and stays in the district, as the dialogs beside a student's data edit them.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <sstream>

#include "platform/dates.h"
#include "session/session.h"
#include "students/enrollment_history_dialogs.h"
#include "students/removal_list.h"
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
  ui.click(1061).type(1101, "9/1").type(1102, "300").check([&] { EXPECT_EQ(ui.text(1102), "256.0"); });
  ui.type(1102, "1.25").type(1103, "-1").click(OK).type(1103, "12").click(1003).click(OK);
  ui.click(1061).click(Cancel).check([&] {
    EXPECT_THAT(ui.rows(list), ElementsAre("1 | 09/01/17 | Expulsion | Other | 1.3 |   | Y | 12",
                                           "2 | 10/02/17 | Expulsion | Other | 0.5 |   | N | "));
  });
  ui.row(list, 0).click(remove).system("print", "text").system("file", file).click(print).click(OK).click(OK);
  EXPECT_TRUE(EditRemovalsDialog(removals, student));
  EXPECT_EQ(ui.beeps(), 2);
  EXPECT_EQ(fileText(),
            "Smith\tAnn\rDate\tType\tReason\tNumber of Days\tWeapon\tInjury\tReceived Services\r"
            "10/02/17\tE Expulsion\tN Other\t0.5\t  Not applicable\tN\tY\r");
}

TEST_F(HistoriesTest, ThirtyRemovalsAreTheMost) {
  std::vector<RemovalRecord> removals(MaxRemovals);
  ui.click(1061).answer("A maximum of 30 Removals are allowed per student.").click(OK);
  EXPECT_FALSE(EditRemovalsDialog(removals, student));
}

class StaysTest : public HistoriesTest {
 protected:
  void SetUp() override {
    HistoriesTest::SetUp();
    StateSelector = 4;
  }
  void TearDown() override { StateSelector = 1; }
  std::vector<EnrollmentHistoryRecord> stays{
      {.FTE = 100, .EntryCode = 1, .ExitCode = 5, .EntryDate = day(9, 5, 2017), .ExitDate = day(12, 1, 2017)},
      {.ResidentDistrict = 27, .FTE = 50, .EntryCode = 2, .EntryDate = day(1, 8, 2018)}};
  int entryCode = 1;
};

TEST_F(StaysTest, FieldsAreChecked) {
  ui.row(list, 1).click(edit).type(1101, "9/").type(1101, "").click(OK).type(1101, "09/05").type(1106, "1.005");
  ui.click(OK).type(1106, "0.555").type(1112, "123").click(OK).answer("Please enter a valid district code.");
  ui.type(1112, "0027").pick(2702, 3).answer("Please use the Drop Students screen to specify an Exit Code.");
  ui.type(1102, "05/05").click(OK).answer("Please use the Drop Students screen to establish an Exit Date.");
  ui.pick(2703, 2).type(1103, "00270000").pick(2703, 1).check([&] { EXPECT_EQ(ui.text(1103), ""); }).click(OK);
  ui.click(OK);
  EXPECT_TRUE(EditEnrollmentHistoryDialog(stays, student, entryCode));
  EXPECT_EQ(stays[1], (EnrollmentHistoryRecord{.ResidentDistrict = 27,
                                               .FTE = 55,
                                               .EntryCode = 2,
                                               .EntryDate = day(9, 5, 2000),
                                               .AccountableDistrict = "00270000"}));
  EXPECT_EQ(ui.beeps(), 3);
}

TEST_F(StaysTest, TheyAreOrderedDeletedAndWritten) {
  ui.row(list, 0).click(1065).click(1066).click(1066).row(list, 0).click(edit).pick(2701, 3).click(OK);
  ui.row(list, 1).click(remove).system("print", "text").system("file", file).click(print).click(OK).click(OK);
  EXPECT_TRUE(EditEnrollmentHistoryDialog(stays, student, entryCode));
  EXPECT_EQ(ui.beeps(), 2);
  EXPECT_EQ(entryCode, 3);
  EXPECT_EQ(fileText().substr(fileText().find("01/08/18")),
            "01/08/18\t3 Tuitioned-In Parent Paid\t27\t0\t0.50\t0 No\t\t99 Not Applicable\t99 Not Applicable\t\t\t\t0 "
            "Not Applicable\t99 Not applicable\t\t99 Not applicable\r");
}
}  // namespace
