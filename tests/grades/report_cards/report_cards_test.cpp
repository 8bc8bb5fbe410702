#include "grades/report_cards/report_cards.h"

#include "card_school.h"
#include "grades/midterm/midterm_cards.h"
#include "grades/report_cards/ending_days.h"
#include "grades/summary_labels/summary_labels.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "sql/tables/Sql_Standards.h"
#include "students/records/attendance_record.h"
#include "support/other_editor.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {
constexpr ItemId endingDay = 1101, from = 1102, to = 1103, markingSystem = 2703, messages = 1061, formatting = 1063,
                 classRank = 1004, honorRoll = 1005;

class ReportCards : public CardSchool {
 protected:
  // An excused absence in the first quarter. In the second, half a day unexcused and two tardies.
  ReportCards() {
    StuSchedGradesRec grades = schedule({graded(English, A), graded(Algebra, B), graded(English, 0, 2)}, 2, 8);
    grades.slots[0].first.comment[2] = 1;
    grades.slots[1].midterm = {.subTerm = {C, D}, .exam = A, .comment = {0, 0, 2}};
    enroll("Vang", 10, grades);
    AttendanceRec days;
    days.AttendanceValue[44] = ComposeAttDayCode({AbsE, AbsE});
    days.AttendanceValue[45] = ComposeAttDayCode({AbsU, TdyE});
    days.AttendanceValue[89] = ComposeAttDayCode({TdyU, Pres});
    days.AttendanceValue[90] = ComposeAttDayCode({AbsU, AbsU});
    EXPECT_TRUE(SqlSucceeded(SqlWriteStudent_Attendance(errors, StuRefNumOf(1), days)));
    enroll("<b>O'Neil & Co", 10, schedule({graded(Art, Incomplete)}));
    ReportCardMessagesRec texts{{true, "Welcome"}};
    texts.forAGrade[10] = {true, "Driving & you"};
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_ReportCardMessages(errors, texts)));
  }

  UiScript& choose(const char* number) { return ui.type(from, number).type(to, number); }
  EndingDayNumbers storedDays() {
    EndingDayNumbers days{};
    EXPECT_TRUE(ReadEndingDays(days));
    return days;
  }
};

TEST_F(ReportCards, PrintAllOfAStudentForEachParent) {
  giveParents(1, {"Mai", "Tou"});
  format([](RCFormatOptions& options) {
    options.FormHeight = FormHeight::WithAddress;
    options.SplitAttendance = true;
  });
  choose("101").pick(markingSystem, "Quarters").click(2410).click(2409).check([&] {
    EXPECT_EQ(ui.text(2504), "Q1 End:");
  });
  ui.click(2410).click(classRank).click(honorRoll).click(OK);
  print();
  RunReportCards();
  ASSERT_EQ(ui.printed.size(), 2u);
  EXPECT_THAT(ui.printed[1],
              ElementsAre("Pine Lake                 2017-2018  January 22, 2018 | Q1 | Q2 | Tot",
                          "Vang, Jo |       101 | Q2 GPA | Grad Cr | Cum GPA | Yr GPA | Abs Un |  0.0 |  0.5 |  0.5",
                          "Report Card | Grade 10 |  3.500 |  3.000 |  3.833 |  3.500 | Abs Ex |  1.0 |  0.0 |  1.0",
                          "Rank | 1/1 | Tardy |    0 |    2 |    2",
                          "Course | Teacher | Q1 | Q2 | Ex | S1 | Q3 | Q4 | Ex | S2 | Ex | Yr | Adv - Olson",
                          "ENGLISH | Olson | A  | A  | A  | Excellent work", "ALGEBRA | Berg | B  | B  | B ",
                          "Congratulations, you have attained the B Honor Roll.", "Welcome", "Driving & you",
                          "Tou Vang", "1 Elm St", "Ely, MN  55731"));
  EXPECT_EQ(Preferences.GradingPeriod, 2);
  EXPECT_TRUE(Preferences.ReportCardHonorRoll);
}

TEST_F(ReportCards, FollowTheDistrictsSwitches) {
  const struct {
    int district;
    const char *shown, *missing;
  } cases[] = {{1001, "Resp GPA", "Yr GPA"},   {1001, " 1.000 | Tardy", "Yr GPA"}, {1253, "HR  - Olson", "Adv"},
               {1521, "Yr GPA", "Olson\nENG"}, {1966, "Cum GPA", "Grad Cr"},       {1075, "Yr GPA", "Tardy"},
               {1213, "Counselor - ", "Rank"}};
  for (const auto& c : cases) {
    DistrictNumber = c.district;
    choose("101").click(OK);
    print();
    RunReportCards();
    std::string card;
    for (const std::string& line : ui.printed.back()) card += line + "\n";
    EXPECT_THAT(card, testing::AllOf(HasSubstr(c.shown), Not(HasSubstr(c.missing))));
  }
}

TEST_F(ReportCards, TellTheClerkWhenAFormIsTooShort) {
  enroll("Busy", 9, schedule(std::vector(20, graded(Art, A))));
  format([](RCFormatOptions& options) { options.FormHeight = FormHeight::Short; });
  choose("103").click(OK).answer("those of Busy, Jo").click(Cancel);
  RunReportCards();
}

TEST_F(ReportCards, WriteALineForEachGrade) {
  format([](RCFormatOptions& options) { options.IncludeExcusedTardies = false; });
  choose("102").click(1003).click(OK);
  askForFile();
  RunReportCards();
  const std::string student =
      "102\t<b>O'Neil & Co, Jo\t10\t2017-2018\t0.000*\t0.000\t0.000*\t\t0.0\t0\t0.0\t0\tART\tOlson\t\t";
  EXPECT_THAT(
      written(),
      ElementsAre("Stu ID\tStudent Name (L, F)\tGrade Level\tSchool Year\tS1 GPA\tGrad Credit\tCum GPA\tYr GPA\t"
                  "S1 Abs\tS1 Tdy\tTot Abs\tTot Tdy\tCourse\tTeacher\tRecent Course Comment\tTerm\tLetter Grade",
                  student + "Q1\tI ", student + "Q2\tI ", student + "EX\t  ", student + "S1\tI "));

  ui.system("file", file.string());
  EXPECT_TRUE(ExportReportCardText());
  EXPECT_EQ(written()[1],
            "101\tVang, Jo\t10\t2017-2018\t0.000*\t3.000\t3.833*\t\t1.5\t1\t1.0\t0\t2.5\t1\tENGLISH\tOlson\t\tQ1\tA ");
  const struct {
    EndingDayNumbers days;
    const char* attendance;
  } entered[] = {{{}, "\t\t\t\t\t\t\t"}, {{0, 0, 0, 90}, "\t1.5\t1\t\t\t1.5\t1\t"}};
  for (const auto& each : entered) {
    ASSERT_TRUE(SqlSucceeded(SqlWriteAll_EndingDays(errors, each.days)));
    ui.system("file", file.string());
    EXPECT_TRUE(ExportReportCardText());
    EXPECT_THAT(written()[1], HasSubstr(Fmt("3.833*\t%sENGLISH", each.attendance)));
  }
  ui.system("file", "/nowhere/cards").answer("I/O Error.  Error creating TEXT file.");
  EXPECT_FALSE(ExportReportCardText());
}

TEST_F(ReportCards, WriteHtmlInWhichNamesDoNoHarm) {
  ui.type(from, "1").type(to, "999").click(OK).system("print", "html").system("file", file.string()).click(OK);
  RunReportCards();
  const std::string font = "<font face='Arial, Helvetica, sans-serif' size='2'>";
  const Lines html = written();
  EXPECT_THAT(html, Contains("<html>").Times(2));
  EXPECT_THAT(html, Contains("\t\t<td><b>" + font + "&lt;b&gt;O&#39;Neil &amp; Co, Jo  </font></b></td>"));
  EXPECT_THAT(html, Contains("<td width=\"10%\"><center>" + font + " 3.833</font></center></td>"));
  EXPECT_THAT(html, Contains("<td width='18%'>" + font + "Adv - Olson</font></td></tr>"));
  EXPECT_THAT(html, Contains("<br><br><center>" + font + "Welcome<br>Driving &amp; you</font></center>"));
}

TEST_F(ReportCards, SaveEndingDaysOnlyOnceTheyAreConfirmed) {
  ui.type(endingDay, "10304").key("Tab").answer("from 1 to 255").check([&] { EXPECT_EQ(ui.text(endingDay), "90"); });
  ui.type(endingDay, "70");
  choose("101").click(OK);
  ui.check([&] { EXPECT_EQ(ui.text(2501), "Sem 1 Ending Day =  70"); }).click(Cancel);
  ui.check([] { EXPECT_EQ(DlgItem_WithFocus(), endingDay); }).click(Cancel);
  RunReportCards();
  EXPECT_EQ(storedDays(), endingDays);

  ui.type(endingDay, "70");
  choose("101").click(OK).click(OK);
  print();
  RunReportCards();
  EXPECT_EQ(storedDays()[3], 70);
}

TEST_F(ReportCards, CountNoAbsencesUpToADayThatNobodyEntered) {
  ASSERT_TRUE(SqlSucceeded(SqlWriteAll_EndingDays(errors, {0, 0, 0, 90, 0, 0, 0, 0})));
  choose("101").pick(markingSystem, "Quarters").click(2410).click(OK).answer("In Report Cards choose Qtr 1");
  ui.check([] { EXPECT_EQ(DlgItem_WithFocus(), endingDay); }).click(Cancel);
  RunReportCards();

  constexpr ItemId printAttendance = 1001;
  ui.type(1101, "101").type(1102, "101").pick(2701, "Quarters").click(2406).click(OK).answer("choose Qtr 1");
  RunSummaryLabels();
  ui.type(1101, "101").type(1102, "101").click(printAttendance).click(OK).click(OK);
  print();
  RunSummaryLabels();
  EXPECT_EQ(ui.printed.size(), 1u);
}

TEST_F(ReportCards, BeginInTheFieldOfTheLastChoice) {
  constexpr ItemId sequential = 2405, random = 2406, byGrade = 2407, student = 1105;
  const struct {
    ItemId choice, field;
    const char* typed;
  } cases[] = {{random, student, "Vang"}, {byGrade, from, "10"}, {sequential, from, "101"}};
  for (const auto& c : cases) {
    ui.click(c.choice).type(c.field, c.typed).click(OK);
    print();
    RunReportCards();
    ui.check([&] { EXPECT_EQ(DlgItem_WithFocus(), c.field); }).click(2410).check([] {
      EXPECT_NE(DlgItem_WithFocus(), endingDay);
    });
    ui.click(Cancel);
    RunReportCards();
  }
}

TEST_F(ReportCards, KeepNothingOfAUserWhoMayOnlyRead) {
  SessionPrivileges.Grades = 2;
  ui.type(endingDay, "8").answer("read-only").type("88").check([&] { EXPECT_EQ(ui.text(endingDay), "88"); });
  ui.click(messages).type("Mine").click(OK);
  ui.click(formatting).type(1101, "1.").click(OK).answer("");
  choose("101").click(OK);
  print();
  RunReportCards();
  EXPECT_THAT(ui.printed[0], Contains("Mine"));
  EXPECT_EQ(storedDays(), endingDays);
  ReportCardMessagesRec texts;
  ASSERT_TRUE(SqlSucceeded(SqlFetchAll_ReportCardMessages(errors, texts)) && ReadRCFormatOptions());
  EXPECT_EQ(texts.forEveryone.TheMessage, "Welcome");
  EXPECT_EQ(CurrentRCFormatOptions(), DefaultRCFormatOptions());
}

TEST_F(ReportCards, KeepNobodyFromPrintingOrFromSavingTheEndingDays) {
  Connection other;
  TestDatabase_Open(other);
  other.setLockWait(errors, 0);
  const auto otherSaves = [&] {
    return SqlSucceeded(other.run(errors, "UPDATE " + SqlName(names::EndingDays) + " SET Value=31 WHERE LineNumber=1"));
  };
  ui.click(formatting).click(2403).type(1135, "En").click(OK);
  ui.click(messages).type("Gone").click(1061).answer("Discard changes made to report card messages?", "Yes");
  ui.cell(2601, {1, 0}).cell(2601, {1, 2}).type("Read!").click(OK);
  ui.type(endingDay, "87").check([&] { EXPECT_TRUE(otherSaves()); });
  choose("101").click(OK);
  print();
  RunReportCards();
  EXPECT_EQ(storedDays()[0], 31);
  EXPECT_EQ(storedDays()[3], 87);

  ReportCardMessagesRec texts;
  ASSERT_TRUE(SqlSucceeded(SqlFetchAll_ReportCardMessages(errors, texts)) && ReadRCFormatOptions());
  EXPECT_EQ(texts.forEveryone.TheMessage, "Welcome");
  EXPECT_EQ(texts.forAGrade[0], (ReportCardMessage{true, "Read!"}));
  EXPECT_EQ(CurrentRCFormatOptions().FormHeight, FormHeight::Whole);
  EXPECT_EQ(CurrentRCFormatOptions().headings[2][11], "En");

  ASSERT_TRUE(SqlSucceeded(other.run(errors, "START TRANSACTION")) && otherSaves());
  const NoLockWait atOnce;
  ui.type(endingDay, "88");
  choose("101").click(OK).answer("Your ending days apply to these report cards");
  print();
  RunReportCards();
  EXPECT_EQ(storedDays()[3], 87);
}

TEST_F(ReportCards, AskAboutMessagesThatAnotherDeskHasChanged) {
  Connection other;
  TestDatabase_Open(other);
  ui.click(messages).check([&] {
    const std::string text = "UPDATE " + SqlName(names::ReportCardMessagesForEveryone) + " SET TheMessage='Theirs'";
    EXPECT_TRUE(SqlSucceeded(other.run(errors, text)));
  });
  ui.type("Mine").cell(2601, {3, 2}).type("For grade 2").click(OK);
  ui.answer("Someone else has changed the report card messages", "No").check([&] {
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);
    ReportCardMessagesRec texts;
    ASSERT_TRUE(SqlSucceeded(SqlFetchAll_ReportCardMessages(errors, texts)));
    EXPECT_EQ(texts.forEveryone.TheMessage, "Theirs");
    EXPECT_EQ(texts.forAGrade[2].TheMessage, "For grade 2");
  });
  choose("101").click(OK);
  print();
  RunReportCards();
  EXPECT_THAT(ui.printed.at(0), Contains("Theirs"));
}

TEST_F(ReportCards, SayWhatOthersHaveSavedWhileTheStudentsAreChosen) {
  Connection other;
  TestDatabase_Open(other);
  for (const auto& command : {RunReportCards, RunMidtermReportCards}) {
    const std::string now = command == RunReportCards ? "On Friday" : "On Monday";
    ui.check([&] {
      for (const auto& [table, column] :
           {std::pair{&names::ReportCardMessagesForEveryone, "TheMessage"}, {&names::SysInfo_Comments, "Comment"}})
        EXPECT_TRUE(SqlSucceeded(other.run(errors, "UPDATE " + SqlName(*table) + " SET " + column + "='" + now + "'")));
      other.run(errors, "UPDATE " + SqlName(names::EndingDays) + " SET Value=44 WHERE LineNumber=2");
    });
    ui.pick(markingSystem, "Quarters").click(command == RunReportCards ? 2410 : 2411);
    choose("101").click(OK);
    print();
    command();
    EXPECT_THAT(ui.printed.back(), AllOf(Contains(now), Contains(EndsWith("| " + now))));
  }
  EXPECT_THAT(ui.printed.front(),
              Contains(EndsWith("Absent |  0.0 |  1.5 |  1.5")));  // day 45 is in the second quarter
}

TEST_F(ReportCards, ShowTheFormattingThatAnotherDeskHas) {
  constexpr ItemId formatting = 1063, readOnly = 2703, fullPage = 2403;
  OtherEditor other(names::SysInfo_ReportCardFormattingOptions);
  ui.click(formatting).check([&] { EXPECT_TRUE(ui.visible(readOnly)); }).click(fullPage).answer("has it open");
  ui.check([&] {
    other.change("LineSpacing=2");
    other.leave();
  });
  ui.click(fullPage).answer("Someone else has changed the report card formatting");
  ui.check([&] { EXPECT_FALSE(ui.visible(readOnly)); }).click(fullPage).click(OK).click(Cancel);
  RunReportCards();
  ASSERT_TRUE(ReadRCFormatOptions());
  EXPECT_EQ(CurrentRCFormatOptions().LineSpacing + CurrentRCFormatOptions().FormHeight, 2 + FormHeight::Whole);
}

TEST_F(ReportCards, HaveTheDefaultFormattingUntilSomebodySetsAnother) {
  for (const auto* table :
       {&names::SysInfo_ReportCardFormattingOptions, &names::SysInfo_ReportCardFormattingOptionsHeaderSeries})
    ASSERT_EQ(SqlDefaultConnection.run(errors, "DELETE FROM " + SqlName(*table)), 0);
  ASSERT_TRUE(ReadRCFormatOptions());
  EXPECT_EQ(CurrentRCFormatOptions(), DefaultRCFormatOptions());
  ASSERT_TRUE(SaveRCFormatOptions({}) && ReadRCFormatOptions());  // no headings, and no excused tardies
  EXPECT_EQ(CurrentRCFormatOptions(), RCFormatOptions{});
}

TEST_F(ReportCards, SaveFormattingOptionsWholeOrNotAtAll) {
  RCFormatOptions changed = DefaultRCFormatOptions();
  changed.FontSize = 3;
  changed.headings[0][0] = "1";
  const auto save = [&] {
    ui.answer("refused");
    return SaveRCFormatOptions(changed);
  };
  SqlFault_EachStatement(save, [&](int) {
    ASSERT_TRUE(ReadRCFormatOptions());
    EXPECT_EQ(CurrentRCFormatOptions(), DefaultRCFormatOptions());
  });
  WarningBox("refused");  // uses up the last attempt's answer
}

TEST_F(ReportCards, AtMidtermShowTheSecondSetOfThePeriodAlone) {
  choose("101").pick(markingSystem, "Quarters").click(2411).click(OK);
  print();
  RunMidtermReportCards();
  EXPECT_THAT(ui.printed.at(0),
              ElementsAre("Pine Lake                 2017-2018  January 22, 2018 | Midterm Report for Qtr 2",
                          "Vang, Jo |       101", "Grade 10",
                          "Course | Teacher | Q1 | Q2 | S1 | Q3 | Q4 | S2 | Yr | Adv - Olson", "ENGLISH | Olson",
                          "ALGEBRA | Berg | D  | Often late", "Welcome", "Driving & you"));
}

TEST_F(ReportCards, AreSummedUpOnALabel) {
  const StandardsBasicRow tests[] = {{1001, 2, 'R', 2}, {1001, 2, 'R', 1}, {1001, 2, 'M', 11}, {1001, 3, 'W', 1}};
  ASSERT_TRUE(SqlSucceeded(SqlInsert_Standards_Basic(errors, tests)));
  ui.type(1101, "101").type(1102, "101").click(OK).click(OK);
  print();
  RunSummaryLabels();
  EXPECT_THAT(
      ui.printed.at(0),
      ElementsAre("Vang, Jo | Pine Lake  17-18", "#101 | Gr 10 | ID:", "ENGLISH | A  | .50", "ALGEBRA | B  | .50",
                  "GRAD Status   Read:Pass  Math:Not Pass  Write:        ", "Attend | 88.5 | Absent | 1.5 | Tardy | 2",
                  "Gr Cr | 3.00 | Att Cr | 3.00 | Pts | 11.500", "Rank | 1/1 | 50% | Cum GPA | 3.833"));
}

TEST_F(ReportCards, GoOnOnASecondLabelAndAskAboutSeniors) {
  enroll("Busy", 12, schedule(std::vector(40, graded(Art, A))));
  ui.click(2406).type(1101, "103").type(1102, "103").click(OK);
  ui.check([&] { EXPECT_THAT(ui.rows(2601), ElementsAre(HasSubstr("Busy, Jo"))); }).click(OK);
  ui.cell(1201, {4, 1}).click(OK);
  print();
  RunSummaryLabels();
  ASSERT_EQ(ui.printed.size(), 2u);
  EXPECT_EQ(ui.printed[0][1], "#103 | Gr 12 | Grad --/--/-- | ID:");
  EXPECT_THAT(ui.printed[0], Contains(HasSubstr("ART")).Times(11));
  EXPECT_THAT(ui.printed[1][0], HasSubstr("Busy, Jo (cont.)"));
  EXPECT_THAT(ui.printed[1], Contains("ART | A  | .50").Times(7));
}
}  // namespace
