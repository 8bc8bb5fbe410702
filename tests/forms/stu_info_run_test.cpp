#include "forms/stu_info_run.h"

#include <gtest/gtest.h>

#include "forms/form_templates.h"
#include "platform/dialogs.h"
#include "session/student_index.h"
#include "sql/names.h"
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
    const char* parents[] = {"Zorn", "adler"};
    for (std::uint32_t n = 0; n < 2; ++n)
      ASSERT_EQ(SqlInsert_Contacts(e, ContactRecord{.FamRefNum = 5 + n, .FirstName = "Eve", .LastName = parents[n]}),
                0);
    add(1, "Ann", 0, {5, 6});
    add(2, "Bob", 3, {});
    add(3, "Cid", 4, {5});
  }
  void TearDown() override { MemList_Set({}); }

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
  const auto run = StudentRun::load(Rows::Contacts);
  ASSERT_TRUE(run);
  const auto copies = [&](const CopyRules& rules) {
    std::string text;
    for (const FormValues& copy : FormCopies(*run, {1, 2, 3}, rules))
      text += copy.student.s->LastName.str() + "-" + copy.recipient.LastName.str() + " ";
    return text;
  };
  EXPECT_EQ(copies({}), "Ann-Zorn Ann-adler Bob- Cid-Zorn ");
  EXPECT_EQ(copies({.oneForm = true}), "Ann-Zorn Ann-adler Bob- ");
  EXPECT_EQ(copies({.byContact = true}), "Bob- Ann-adler Ann-Zorn Cid-Zorn ");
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
      .check([&] { EXPECT_EQ(ui.text(2506), "Card"); })
      .click(2403)
      .type(1101, "13")
      .click(OK)
      .check([&] { EXPECT_EQ(ui.beeps(), 1); })
      .type(1101, "3")
      .type(1102, "KB")
      .click(1002)
      .click(OK)
      .system("print", "all")
      .click(OK);
  ui.printed.clear();
  PrintStudentInfoForms();
  EXPECT_EQ(ui.printed, (Pages{{"Ann,"}, {"Ann,"}, {"Bob,"}}));

  ui.click(1063)
      .row(2601, 0)
      .click(1061)
      .doubleClick(2601, 2)
      .row(2601, 0)
      .click(1061)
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
