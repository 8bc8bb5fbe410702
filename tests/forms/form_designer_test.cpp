#include "forms/designer/form_designer.h"

#include <gtest/gtest.h>

#include "forms/storage/form_templates.h"
#include "forms/student_info/stu_info_designer.h"
#include "platform/dialogs.h"
#include "session/rights.h"
#include "sql/names.h"
#include "support/database.h"
#include "support/district.h"
#include "support/fixed_clock.h"
#include "support/ui_script.h"

namespace {
enum : ItemId {
  done = 1,
  mailingLabel = 1001,
  save = 1061,
  saveAs = 1064,
  pageSetup = 1062,
  font = 1063,
  across = 2501,
  choices = 2601,
  words = 2701,
  page = 2702,
  alignment = 2704,
  frame = 2705
};

struct Designer : testing::Test {
  Designer() { TestDatabase_Open(); }
  void TearDown() override { SessionPrivileges = {}; }
  void SetUp() override {
    SessionPrivileges.Attendance = 1;
    TestDatabase_Make({&names::Templates_StudentInfoForms, &names::CustomFields_TableDescriptions,
                       &names::CustomFields_TableListing, &names::CustomFields_StudentData});
  }
  // Converts a point of the page to the surface, which shows the page in its real size.
  static Point on(int x, int y) { return {8 + x * 96 / 72, 8 + (y + FormPrintsBelow) * 96 / 72}; }
  TestDistrict district;
  UiScript ui;
};
}  // namespace

TEST_F(Designer, AFormIsLaidOutSavedAndFoundAgain) {
  Form form(StuInfoForms);
  ui.check([&] {
      EXPECT_EQ(ui.title(), "Design Student Information Form - (Untitled)");
      EXPECT_FALSE(ui.enabled(save) || ui.enabled(font));
    })
      .dragRow(choices, 0, page)
      .check([&] { EXPECT_EQ(ui.rows(page), std::vector<std::string>{"Text..."}); })
      .type("Dear parents,")
      .key("Return")
      .type("please sign | here")
      .key("Tab")
      .key("Esc")
      .pick(alignment, "Center")
      .pick(frame, "Frame")
      .click(mailingLabel)
      .click(pageSetup)
      .click(2402)
      .click(OK)
      .click(done)
      .answer("Save changes?", "Cancel")
      .click(save)
      .type(1101, "Letter")
      .click(OK)
      .check([&] {
        EXPECT_EQ(ui.title(), "Design Student Information Form - Letter");
        EXPECT_FALSE(ui.enabled(save));
      })
      .click(done);
  RunFormDesigner(form);

  Form read(StuInfoForms);
  read.name = "Letter";
  ASSERT_TRUE(ReadTemplate(read));
  EXPECT_EQ(read.orientation, 2);
  ASSERT_EQ(read.items.size(), 2u);
  EXPECT_EQ(read.items[0].kind, 4);
  EXPECT_EQ(read.items[1].text, "Dear parents,\r\nplease sign  here");
  EXPECT_EQ(read.items[1].alignment, AlignedCenter);
  EXPECT_EQ(read.items[1].frame, 1);
}

TEST_F(Designer, MouseAndKeys) {
  FixedClock clock{{2017, 12, 26}};  // letters follow each other without a pause
  clock.Wait(60'000);
  Form form(StuInfoForms);
  form.items = {{.kind = 0, .rect = {36, 36, 136, 56}, .text = "One"}, {.kind = 7, .rect = {36, 72, 136, 92}}};
  ui.drag(page, on(50, 40), on(70, 45))
      .check([&] { EXPECT_EQ(ui.text(across), "X: 56 to 156 Width 100"); })
      .key("Right", 3)
      .key("Ctrl+D")
      .check([&] { EXPECT_EQ(ui.rows(page).size(), 3u); })
      .row(choices, 0)
      .key("Ctrl+A")
      .key("Ctrl+Left")
      .key("Backspace")
      .check([&] { EXPECT_TRUE(ui.rows(page).empty()); })
      .key("Ctrl+Z")
      .check([&] { EXPECT_EQ(ui.rows(page).size(), 3u); })
      .key("Ctrl+Y")
      .check([&] { EXPECT_TRUE(ui.rows(page).empty()); })
      .row(choices, 0)
      .type("sch")
      .key("Return")
      .check([&] { EXPECT_EQ(ui.rows(page), std::vector<std::string>{"<<School Year>>"}); })
      .click(done)
      .answer("Save changes?", "No");
  RunFormDesigner(form);
}

TEST_F(Designer, ChoicesPlacedByKeyGoOnBelowTheWindow) {
  constexpr int count = 35;
  Form form(StuInfoForms);
  for (int n = 0; n < count; ++n) ui.row(choices, 0).key("Return");
  ui.click(done).answer("Save changes?", "No");
  RunFormDesigner(form);
  ASSERT_EQ(std::ssize(form.items), count);
  for (std::size_t n = 1; n < count; ++n) EXPECT_EQ(form.items[n].rect.top, form.items[n - 1].rect.bottom + 1) << n;
}

TEST_F(Designer, AnOpenedFormIsSavedWithoutAskingForItsName) {
  Form form(StuInfoForms);
  form.items = {{.kind = 0, .rect = {36, 36, 136, 56}, .text = "One"},
                {.kind = 0, .rect = {36, 700, 136, 720}, .text = "Signature"}};
  form.name = "Letter";
  form.untitled = false;
  ui.doubleClickAt(page, on(50, 40))
      .type("Two")
      .click(save)
      .check([&] {
        Form other = form;
        other.items.pop_back();
        EXPECT_EQ(WriteTemplate(other, "Letter", true), Stored::Yes);
      })
      .clickAt(page, on(50, 400))
      .click(save)
      .answer("Someone else has changed", "Yes")
      .click(pageSetup)
      .click(2402)
      .click(OK)
      .click(saveAs)
      .check([&] { EXPECT_EQ(ui.text(1101), "Letter"); })
      .click(OK)
      .answer("Do you want to replace it", "No")
      .click(OK)
      .answer("only in part:\n\nSignature")
      .click(done);
  RunFormDesigner(form);
  for (const auto& [name, orientation] : {std::pair("Letter", 1), std::pair("Letter 2", 2)}) {
    Form read(StuInfoForms);
    read.name = name;
    ASSERT_TRUE(ReadTemplate(read));
    EXPECT_EQ(read.items.at(0).text, "Two");
    EXPECT_EQ(read.orientation, orientation);
  }
}

TEST_F(Designer, AFailedSaveLosesNothing) {
  Form form(StuInfoForms);
  form.items = {{.kind = 0, .rect = {36, 36, 136, 56}}};
  SqlErrorList e;
  SqlDefaultConnection.run(e, "DROP TABLE `" + names::Templates_StudentInfoForms.text() + "`");
  ui.doubleClickAt(page, on(50, 40))
      .type("Hello")
      .click(done)
      .answer("Save changes?", "Yes")
      .type(1101, "Letter")
      .click(OK)
      .answer("doesn't exist")
      .click(Cancel)
      .check([&] { EXPECT_EQ(ui.rows(page), std::vector<std::string>{"Hello"}); })
      .click(done)
      .answer("Save changes?", "No");
  RunFormDesigner(form);
}

TEST_F(Designer, AContactBlockComesWithTheFieldsThatWereChosen) {
  ui.click(1062)  // a new form
      .row(choices, 3)
      .key("Return")
      .check([&] { EXPECT_TRUE(ui.visible(1017) && !ui.visible(1001)); })
      .click(Cancel)
      .row(choices, 3)
      .key("Return")
      .click(2402)
      .check([&] { EXPECT_TRUE(!ui.visible(1017) && ui.visible(1001)); })
      .click(1037)  // only the city: no line with state and zip
      .pick(2701, "Primary")
      .click(OK)
      .check([&] {
        EXPECT_EQ(ui.text(across), "X: 36 to 432 Width 396") << "the box is selected";
        const auto rows = ui.rows(page);
        ASSERT_GT(rows.size(), 7u);
        EXPECT_EQ(rows[1], "Name | <<Name (Prim)>>");
        EXPECT_EQ(rows[4], "City | <<City (Prim)>>");
        EXPECT_EQ(rows[5], "Phone 1 | <<Phone1 (Prim)>> | Ph1 Descr | <<Phone1 Descr (Prim)>>");
      })
      .click(done)
      .answer("Save changes?", "No");
  DesignStudentInfoForms();
}

TEST_F(Designer, AltWithOkKeepsAFormAsAnOlderText) {
  TestDatabase_Make({&names::ReportSettings});
  Form form(StuInfoForms);
  form.items = {{.kind = 0, .rect = {36, 36, 136, 56}, .text = "One"}};
  ui.doubleClickAt(page, on(50, 40)).type("Two").click(save).type(1101, "Old").click(OK, "Alt").click(done);
  RunFormDesigner(form);

  Form read(StuInfoForms);
  read.name = "Old";
  ASSERT_TRUE(ReadTemplate(read, true));
  EXPECT_EQ(read.items, form.items);
  EXPECT_EQ(read.items.at(0).text, "Two");
  ui.answer("was not found");
  EXPECT_FALSE(ReadTemplate(read));
}
