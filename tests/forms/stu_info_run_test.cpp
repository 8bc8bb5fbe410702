#include "forms/student_info/stu_info_run.h"

#include <gtest/gtest.h>

#include "forms/storage/form_templates.h"
#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/stu_info_designer.h"
#include "forms/student_info/stu_info_page.h"
#include "platform/dialogs.h"
#include "platform/print.h"
#include "session/admin_info.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "students/runs/student_selection.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
// Ann and Cid share one parent, Ann has a second one, Bob has none.
class PrintForms : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    for (const int building : {0, 5}) {
      RegisterSysInfoTables(building, 2017);
      TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
    }
    TestDatabase_Make({&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther,
                       &names::StudentLunch, &names::CustomFields_TableDescriptions, &names::CustomFields_TableListing,
                       &names::CustomFields_StudentData, &names::Templates_StudentInfoForms});
    TestDatabase_Make({&names::DayNames, &names::SysInfo_Reasons, &names::SysInfo_Cutoffs, &names::PeriodAttendance,
                       &names::HealthHistory});
    SessionPrivileges.PeriodAttendance = SessionPrivileges.Health = 2;
    SessionPrivileges.StudentGeneralData = 2;
    SessionPrivileges.Attendance = 1;
    LastPeriodNumber = 2;
    const char* parents[] = {"Zorn", "adler"};
    for (std::uint32_t n = 0; n < 2; ++n)
      ASSERT_EQ(SqlInsert_Contacts(e, ContactRecord{.FamRefNum = 5 + n, .FirstName = "Eve", .LastName = parents[n]}),
                0);
    add(1, "Ann", 0, {5, 6});
    add(2, "Bob", 3, {});
    add(3, "Cid", 4, {5});
  }
  void TearDown() override { MemList_Set({}), SessionPrivileges = {}; }

  void add(int slot, const char* name, std::uint8_t grade, std::vector<std::uint32_t> parents) {
    const StudentSummaryRecord s{.StudentID = 1000 + slot,
                                 .StuRefNum = 700u + static_cast<std::uint32_t>(slot),
                                 .LastName = name,
                                 .DbBuildingNumber = 5,
                                 .Grade = grade,
                                 .KindergartenGroup = std::uint8_t{2},
                                 .IsMember = true,
                                 .IsInUse = true};
    ASSERT_EQ(SqlInsert_Students(e, s, slot), 0) << e.message;
    MemList_Put(slot, s);
    StudentContactRef links{.StuRefNum = s.StuRefNum};
    for (std::size_t n = 0; n < parents.size(); ++n)
      links.Slots[n] = {.FamRefNum = parents[n], .IsUsed = true, .IsIncludeInMailings = true, .RecordType = 1};
    ASSERT_EQ(SqlSave_StudentContactRef(e, links), 0) << e.message;
  }
  TestDistrict school;
  SqlErrorList e;
};
using Pages = std::vector<std::vector<std::string>>;
}  // namespace

TEST_F(PrintForms, ACopyForEachParent) {
  const auto run = FormRun::load(Form(StuInfoForms));
  ASSERT_TRUE(run);
  const auto copies = [&](const CopyRules& rules) {
    std::string text;
    for (const FormValues& copy : FormCopies(*run, {1, 2, 3}, rules))
      text += copy.student.summary->LastName.str() + "-" + copy.recipient.LastName.str() + " ";
    return text;
  };
  EXPECT_EQ(copies({}), "Ann-Zorn Ann-adler Bob- Cid-Zorn ");
  EXPECT_EQ(copies({.oneForm = true}), "Ann-Zorn Ann-adler Bob- ");
  EXPECT_EQ(copies({.byContact = true}), "Bob- Ann-adler Ann-Zorn Cid-Zorn ");
}

TEST_F(PrintForms, AFormWithNothingToShowIsAnEmptyPage) {
  Form form(StuInfoForms);
  form.items = {{.kind = 16, .rect = {36, 36, 300, 50}}};  // the locker, and nobody has one
  const auto copies = [&](const FormRun& run) { drawFormCopies(form, FormCopies(run, {2, 3}, {})); };
  const auto run = FormRun::load(form);
  EXPECT_EQ(PrintJob_LayOut([&] { drawStudentForm(form, nullptr); }).pages.size(), 1u);
  EXPECT_EQ(PrintJob_LayOut([&] { copies(run.value()); }).pages.size(), 2u);
}

TEST_F(PrintForms, AFormWhoseStudentsAreChosenByHiddenDataIsNotPrinted) {
  Form form(StuInfoForms);
  form.items = {{.kind = 138, .rect = {36, 36, 300, 50}, .summary = {"YN"}}};
  ASSERT_EQ(WriteTemplate(form, "Letter", false), Stored::Yes);
  SessionPrivileges.PeriodAttendance = 3;
  UiScript ui;
  ui.click(1063).row(2601, 0).click(1061).answer("you need access to Period Attendance");
  ui.check([&] { EXPECT_FALSE(ui.enabled(OK)); }).key("Escape");
  PrintStudentInfoForms();
}

TEST_F(PrintForms, FormAndStudentsAreChosen) {
  Form form(StuInfoForms);
  form.items = {{.kind = 10, .rect = {36, 36, 300, 50}}};
  ASSERT_EQ(WriteTemplate(form, "Card", false), Stored::Yes);

  UiScript ui;
  ui.check([&] { EXPECT_FALSE(ui.enabled(OK) || ui.enabled(1064)); })
      .click(1063)
      .row(2601, 0)
      .click(1061)
      .check([&] {
        EXPECT_EQ(ui.text(2506), "Card");
        EXPECT_EQ(DlgItem_WithFocus(), 1101);
      })
      .click(1063)
      .click(Cancel)
      .check([&] { EXPECT_EQ(ui.text(2506), "Card"); })
      .click(2403)
      .type(1101, "13")
      .click(OK)
      .answer("\"13\"")
      .type(1101, "3")
      .type(1102, "KB")
      .type(1103, "1009")
      .click(OK)
      .answer("\"1009\"")
      .click(2403)  // once more
      .check([] { EXPECT_EQ(DlgItem_WithFocus(), 1101); })
      .type(1103, "1001")
      .click(1002)
      .click(OK)
      .system("print", "all")
      .click(OK);
  ui.printed.clear();
  PrintStudentInfoForms();
  EXPECT_EQ(ui.printed, (Pages{{"Ann,"}, {"Ann,"}, {"Bob,"}}));

  ui.click(1063).row(2601, 0).click(1061).click(2403).type(1101, "4").type(1102, "a").click(OK);
  ui.system("print", "all").click(OK).printed.clear();
  PrintStudentInfoForms();
  EXPECT_EQ(ui.printed, Pages{{"Cid,"}}) << "from grade 4 to the adults";
  ui.click(1063)
      .row(2601, 0)
      .click(1061)
      .click(2403)
      .type(1101, "KC")
      .type(1102, "0")
      .click(OK)
      .answer("a grade from KC to 0")
      .click(Cancel);
  PrintStudentInfoForms();

  ui.click(1063)
      .row(2601, 0)
      .click(1061)
      .doubleClick(2601, 2)
      .type(1104, "an")
      .key("Return")
      .check([&] {
        EXPECT_EQ(ui.rows(2602), (std::vector<std::string>{"Cid, ", "Ann, "}));
      })
      .row(2602, 0)
      .click(1062)
      .click(OK)
      .system("print", "all")
      .click(OK);
  ui.printed.clear();
  PrintStudentInfoForms();
  EXPECT_EQ(ui.printed, (Pages{{"Ann,"}, {"Ann,"}}));
}

TEST_F(PrintForms, ALetterAboutAbsencesIsDesignedAndFindsItsStudents) {
  constexpr std::uint8_t absent = PeriodMarked | PeriodAbsent;
  const PeriodAttendanceRow day[] = {{0, 701, {0, absent}}, {0, 703, {0, absent, absent}}};
  ASSERT_EQ(SqlWriteDay_PeriodAttendance(e, 4, day), 0);
  const auto row = [](std::string_view name) {
    const auto choices = FormChoices(Form(StuInfoForms));
    return static_cast<int>(std::ranges::find(choices, name, &FormChoice::name) - choices.begin());
  };
  UiScript ui;
  ui.click(1062).row(2601, row("<<Name (Last)>>")).key("Return").pick(2704, "Left");
  ui.row(2601, row("<<Per Attend - Absences>>")).key("Return");
  ui.type(1102, "9").click(2404).type(1103, "2").click(1001).click(OK);
  ui.click(1061).type(1101, "Letter").click(OK).click(OK);
  DesignStudentInfoForms();

  ui.click(1063).row(2601, 0).click(1061);
  ui.check([&] { EXPECT_TRUE(DlgItem_GetCheck(2405) && !ui.enabled(2401) && !ui.visible(1101)); });
  ui.click(OK).system("print", "all").click(OK);
  PrintStudentInfoForms();
  EXPECT_EQ(ui.printed, (Pages{{"Cid", "Period Attendance Summary:  Absent Unexcused  Day 1 - 9",
                                "0 | 1 | 2 | Tot | Days", ". | 1 | 1 | 2 | 1.0"}}));

  Form form(StuInfoForms);
  form.name = "Letter";
  ASSERT_TRUE(ReadTemplate(form));
  const auto run = FormRun::load(form);
  const Page page = PrintJob_LayOut([&] { drawFormCopies(form, FormCopies(*run, {3}, {})); }).pages.at(0);
  const Rect heading = std::get<DrawnText>(page.items.front()).place,
             name = std::get<DrawnText>(page.items.back()).place;
  EXPECT_NEAR(name.left, 38 * 600 / 72 - 150, 1) << "half an inch from the paper's edge, and 2 points inside its item";
  EXPECT_EQ(heading.left, name.left);
  EXPECT_NEAR(heading.top - name.top, (form.items[1].rect.height() + 1) * 600 / 72, 1);
}

TEST_F(PrintForms, AllIsReadFirstHoweverManyStudentsThereAre) {
  Form form(StuInfoForms);
  for (const int kind : {31, 57, 134, 139}) form.items.push_back({.kind = kind, .rect = {36, 36, 468, 250}});
  const auto statements = [&] {
    int count = 0;
    sqlFault = [&](std::string_view) { return ++count, false; };
    const auto run = FormRun::load(form);
    PrintJob_LayOut([&] { drawFormCopies(form, FormCopies(run.value(), SelectStudents({.by = PickBy::All}), {})); });
    sqlFault = {};
    return count;
  };
  const int ofThree = statements();
  for (int slot = 4; slot <= 30; ++slot) add(slot, "More", 5, {5});
  EXPECT_EQ(statements(), ofThree);

  UiScript ui;
  ui.answer("Ending day is out of bounds.").answer("doesn't exist");
  form.items.back().summary[SummaryEndDay] = "256";
  EXPECT_FALSE(FormRun::load(form));
  form.items.back().summary[SummaryEndDay] = "9";
  ASSERT_EQ(SqlDefaultConnection.run(e, "DROP TABLE `" + names::PeriodAttendance.text() + "`"), 0);
  EXPECT_FALSE(FormRun::load(form)) << "rather than letters that say that nobody was absent";
  ASSERT_EQ(SqlDefaultConnection.run(e, "DROP TABLE `" + names::Students.text() + "`"), 0);
  ui.answer("doesn't exist").answer("There was a problem accessing some student data.");
  EXPECT_FALSE(FormRun::load(form));
}
