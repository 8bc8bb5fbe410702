#include "attendance/editing_school.h"
#include "attendance/reasons/reasons_dialog.h"
#include "attendance/reasons/retroactive.h"
#include "attendance/reasons_cutoffs.h"
#include "platform/edit_list.h"

using testing::Contains, testing::ElementsAre;

namespace {
class Reasons : public EditingSchool {
 protected:
  // Everybody missed periods 1 and 2 of day 3 for reason 1. Without cutoffs, that is a whole day. The office knows that
  // Berg was only late. Cruz was not a member then.
  Reasons() {
    TestDatabase_Make({&names::SysInfo_Reasons, &names::SysInfo_Cutoffs, &names::PeriodAttendance});
    LastPeriodNumber = 7;
    constexpr std::uint8_t absent = PeriodMarked | PeriodAbsent | PeriodExcused;
    std::vector<PeriodAttendanceRow> rows;
    for (const std::uint32_t student : {1, 2, 3, StrangersNumber})
      rows.push_back({3, student, {0, absent, absent}, {0, 1, 1}});
    EXPECT_TRUE(SqlSucceeded(SqlWriteDay_PeriodAttendance(errors, 2, rows)));
    store(Adams, {{3, 0x06}});
    store(Berg, {{3, 0x60}, {4, 0x1E}});
    store(Cruz, {{3, NonmemberDay}});
    dropBackups();
  }
  ~Reasons() override { dropBackups(); }

  std::array<int, 4> codes() { return {codeOf(Adams, 3), codeOf(Berg, 3), codeOf(Berg, 4), codeOf(Cruz, 3)}; }
};

TEST_F(Reasons, AreSavedPrintedAndMadeRetroactive) {
  constexpr ItemId printThem = 1061, save = 1062, cutoffs = 1064, list = 2601, halfOf9 = 1104, fullOf9 = 1117;
  StudentSummaryRecord senior = student("Senior", 12);
  senior.DbBuildingNumber = 12;
  enroll(senior);
  ui.cell(list, {1, 0}).type("Ill").key("Return").type("Dentist");
  ui.cell(list, {1, 2}).type("Illness").click(save).answer("Do not change existing reasons", "No");
  ui.check([&] { EXPECT_EQ(ui.text(CellEditorOf(list)), "Ill"); });
  ui.type("Illness").key("Return").answer("Change \"Ill\" anyway?", "Yes");
  ui.click(cutoffs).check([&] { EXPECT_FALSE(ui.visible(1101)); }).type(halfOf9, "12").click(OK).answer("from 0 to 9");
  ui.type("9").click(OK);
  ui.click(save).answer("Half-day cutoff is greater");
  ui.click(cutoffs).type(halfOf9, "2").type(fullOf9, "5").click(OK).check([&] { failOnce("COMMIT"); });
  ui.click(save).answer("");
  ui.click(save).check([&] { EXPECT_EQ(committed(names::SysInfo_Cutoffs, "FullDayCutoff", "Grade=9"), 5); });
  ui.system("print", "all").click(printThem);
  ui.click(OK).click(OK).answer("Attendance has been retroactively updated.");
  ReasonsAndCutoffsDialog();
  for (const char* line : {"9 : | 2 | 5", "Yes | 1 - | Illness", "No | 2 - | Dentist"})
    EXPECT_THAT(page(0), Contains(line));
  EXPECT_THAT(codes(), ElementsAre(0x04, 0x60, 0x1E, NonmemberDay));
  EXPECT_EQ(dropBackups(), 1);
}

TEST_F(Reasons, HaveTheirCutoffsBeforeThereAreStudents) {
  constexpr ItemId save = 1062, cutoffs = 1064, halfOf12 = 1101, fullOf12 = 1114, halfOfKindergarten = 1113,
                   fullOfKindergarten = 1126;
  MemList_Set({});
  ui.click(cutoffs).type(fullOf12, "5").type(halfOfKindergarten, "4").click(OK);
  ui.click(save).answer("Half-day cutoff is greater");
  ui.click(cutoffs).type(fullOfKindergarten, "6").click(OK).click(save);
  ui.answer("Half-day cutoff is 0, so one late arrival counts as half a day");
  ui.click(cutoffs).type(halfOf12, "2").click(OK).click(save).click(OK).click(Cancel);  // grades 1-11 have no periods
  ReasonsAndCutoffsDialog();
  EXPECT_EQ(committed(names::SysInfo_Cutoffs, "FullDayCutoff", "Grade=12"), 5);
  EXPECT_EQ(committed(names::SysInfo_Cutoffs, "FullDayCutoff", "Grade=0"), 6);
}

TEST_F(Reasons, KeepTheNameThatAnotherDeskHasGivenThemWithItsMark) {
  constexpr ItemId save = 1062, list = 2601;
  ui.cell(list, {1, 0}).type("Illness").check([&] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    otherDesk("REPLACE INTO " + SqlName(names::SysInfo_Reasons) + " (LineNumber,Reasons) VALUES (1,'Bus')");
  });
  ui.click(save).answer("changed the reasons", "No").click(OK);
  ReasonsAndCutoffsDialog();
  EXPECT_EQ(CurrentAdminInfo->ReasonTexts[1], "Bus");
  EXPECT_FALSE(CurrentAdminInfo->ReasonValidFlags[1]);
}

TEST_F(Reasons, AreMadeRetroactiveWithoutAChangeOnlyWhenAsked) {
  constexpr ItemId retroactive = 1063, list = 2601;
  const auto before = codes();
  ui.click(retroactive).answer("that the office has set", "No");
  ui.cell(list, {1, 2}).type("Illness").click(OK).answer("Save changes?", "Yes");  // a name converts nothing
  ui.answer("Half-day cutoff is 0");
  ReasonsAndCutoffsDialog();
  EXPECT_EQ(codes(), before);
  ui.click(retroactive).answer("that the office has set", "Yes").answer("retroactively updated").click(OK);
  ReasonsAndCutoffsDialog();
  EXPECT_EQ(codes()[1], 0x06);
}

TEST_F(Reasons, DaysThatStayAreStillKnownAsMadeByTheirPeriods) {
  constexpr ItemId cutoffs = 1064, halfOf9 = 1104, fullOf9 = 1117;
  const auto before = codes();
  ui.click(cutoffs).type(fullOf9, "5").type(halfOf9, "2").click(OK).click(OK).answer("Save changes?", "Yes");
  ui.click(Cancel);
  ReasonsAndCutoffsDialog();
  EXPECT_EQ(codes(), before);
  const ReasonsAndCutoffs now = *CurrentAdminInfo;  // none of the days was made with these
  ui.answer("retroactively updated");
  EXPECT_TRUE(RunRetroactiveAttendance(&now));
  EXPECT_THAT(codes(), ElementsAre(0, 0x60, 0x1E, NonmemberDay));
}

TEST_F(Reasons, ARetroactiveRunThatFailsChangesNothing) {
  const auto before = codes();
  for (const char* statement : {"INSERT", "COMMIT"}) {
    failOnce(statement);
    ui.answer("").answer("There was a problem updating");
    EXPECT_FALSE(RunRetroactiveAttendance(nullptr));
    EXPECT_EQ(codes(), before) << statement;
    dropBackups();
  }
  SessionPrivileges.Attendance = static_cast<std::uint8_t>(RightLevel::ReadOnly);
  ui.answer("do not have Read/Write access");
  EXPECT_FALSE(RunRetroactiveAttendance(nullptr));
}
}  // namespace
