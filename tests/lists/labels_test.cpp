#include "list_school.h"
#include "lists/definition/settings_text.h"
#include "lists/labels/custom_labels.h"
#include "lists/labels/label_criteria.h"
#include "lists/labels/label_designer.h"
#include "lists/labels/mailing_labels.h"
#include "session/built_in_menus.h"
#include "session/login.h"
#include "session/preferences.h"
#include "session/student_index.h"

namespace {
using testing::ElementsAre;
using Label = CustomLabelDefinition;
constexpr int busNumber = 7, lunchStatus = 68;
constexpr ItemId fieldList = 2601, surface = 2702;

class Labels : public ListSchool {
 protected:
  struct Place {
    std::size_t page;
    double left, top;  // inches from the paper's corner
  };
  static void expectPlace(const Document& document, std::string_view text, Place expected) {
    for (const auto& item : document.pages.at(expected.page).items) {
      const auto* drawn = std::get_if<DrawnText>(&item);
      if (!drawn || drawn->text != text) continue;
      EXPECT_NEAR(drawn->place.left / 600. + document.setup.margin, expected.left, 0.01) << text;
      EXPECT_NEAR(drawn->place.top / 600. + document.setup.margin, expected.top, 0.01) << text;
      return;
    }
    ADD_FAILURE() << text << " is not on its page";
  }

  static int rowOf(const FieldCatalogue& fields, int field) {
    return static_cast<int>(std::ranges::find(fields.offered, field) - fields.offered.begin());
  }

  void mailTo(std::uint32_t student, const std::vector<std::uint32_t>& contacts) {
    StudentContactRef links{.StuRefNum = student};
    for (std::size_t slot = 0; const std::uint32_t contact : contacts)
      links.Slots[slot++] = {.FamRefNum = contact, .IsUsed = true, .IsIncludeInMailings = true, .RecordType = 1};
    written(SqlSave_StudentContactRef(errors, links));
  }
};

TEST_F(Labels, SitOnTheirSheetsFromAnyStart) {
  for (int n = 1; n <= 27; ++n) add(Fmt("S%02d", n).c_str());
  const ListChoices choices{BuildLabelFieldList()};
  const struct {
    int size, start;
    const char* name;
    Place place;
  } cases[] = {{Label::Address, 1, "S01, Ann", {0, 0.92, 0.62}}, {Label::Address, 5, "S01, Ann", {0, 3.67, 1.62}},
               {Label::Address, 5, "S26, Ann", {0, 6.42, 9.62}}, {Label::Address, 5, "S27, Ann", {1, 0.92, 0.62}},
               {Label::Wide, 10, "S01, Ann", {0, 5.09, 8.62}},   {Label::Wide, 10, "S12, Ann", {2, 1.09, 0.62}},
               {Label::Narrow, 6, "S01, Ann", {0, 6.52, 2.62}}};
  for (const auto& [size, start, name, place] : cases) {
    const Label label{
        .size = size, .items = {{FieldId::Name, 1, 0.5}}, .sortKeys = {{{FieldId::Name}, {FieldId::Name}}}};
    const ListRun run = ListRun::make(ListOfLabels(label), choices).value();
    expectPlace(PrintJob_LayOut([&] { DrawLabelPages(label, choices.fields, run, SheetLabels, start); }), name, place);
  }

  link(MemoryList[1].StuRefNum, {}, {.Comments = "Note"});
  const Label boxed{.items = {{FieldId::Comment, 1, 0}}};  // a box begins on its line, or it would cover the next item
  const ListRun run = ListRun::make(ListOfLabels(boxed), choices).value();
  expectPlace(PrintJob_LayOut([&] { DrawLabelPages(boxed, choices.fields, run, SheetLabels, 1); }), "Note",
              {0, 0.42, 0.62});

  Preferences.LabelTopMargin = 631;
  const Addressee one{&MemoryList[1], {}};
  expectPlace(PrintJob_LayOut([&] {
                DrawMailingLabels({&one, 1}, {MailingLabelOptions::StudentName}, 30);
              }),
              "Ann S01", {0, 6, 9.72});
}

TEST_F(Labels, FieldsAreDraggedMovedAndTakenOff) {
  const FieldCatalogue fields = BuildLabelFieldList();
  SessionPrivileges.Sensitive = 3;
  Preferences.LabelFormType = PinFeedLabels;
  Label label{.items = {{FieldId::Grade, 1, 0}, {FieldId::StudentID, 6, 0}}};
  UiScript ui;
  ui.drag(surface, {25, 25}, {37, 33})  // 12 to the right snaps to 10, 8 down to the next line
      .check([&] {
        EXPECT_EQ(label.items[0], (LabelItem{FieldId::Grade, 2, 0.111}));
      })
      .drag(surface, {35, 40}, {35, 100})  // onto the other
      .check([&] { EXPECT_EQ(label.items[0].line, 2); })
      .drag(surface, {25, 100}, {25, 200})
      .doubleClick(fieldList, rowOf(fields, lunchStatus))
      .answer("You do not have access to sensitive data.")
      .click(2403)
      .check([&] { EXPECT_FALSE(ui.enabled(2405)); })
      .dragRow(fieldList, rowOf(fields, busNumber), surface)
      .check([&] { EXPECT_EQ(label.items.size(), 2u); })
      .key("Delete")
      .check([&] { EXPECT_EQ(label.items.size(), 1u); })
      .dragRow(fieldList, rowOf(fields, busNumber), surface)
      .doubleClick(fieldList, rowOf(fields, FieldId::Name))
      .clickAt(surface, {25, 25})
      .key("Right", 2)
      .click(OK);
  EXPECT_TRUE(CustomLabelsDesigner(label, fields, nullptr));
  ASSERT_EQ(label.items.size(), 3u);
  EXPECT_EQ(label.items[1].field, busNumber);
  EXPECT_EQ(label.items[2], (LabelItem{FieldId::Name, 1, 0.111}));
  EXPECT_EQ(Preferences.LabelFormType, SheetLabels);

  label = {};
  ui.click(OK).answer("No items were dragged to the label");
  EXPECT_FALSE(CustomLabelsDesigner(label, fields, nullptr));
}

TEST_F(Labels, AreSelectedSavedAndPrinted) {
  SessionPrivileges.StudentGeneralData = 1;
  const auto born = [](int year, int month) {
    return [=](StudentsRow& s) {
      s.BirthYear = static_cast<std::int16_t>(year);
      s.BirthMonth = static_cast<std::uint8_t>(month);
      s.BirthDate = 5;
    };
  };
  BuildPopupMenus();
  add("Berg", born(2004, 3));
  add("Dahl", born(2003, 9));
  add("Early", born(2002, 1));
  Preferences.LabelFormType = PinFeedLabels;
  UiScript ui;
  ui.doubleClick(fieldList, rowOf(BuildLabelFieldList(), FieldId::FullName)).click(OK);
  ui.pick(2703, "504 Plan").check([&] { EXPECT_EQ(ui.text(1101), "Y"); });
  ui.pick(2703, "Name L,F").type(1102, "Johnson, Karen");
  ui.pick(2702, "Birth Date").pick(2706, "yymmdd").pick(2703, "Birth Date").type(1101, "5//7").click(OK);
  ui.answer("Enter dates as mm/dd/yy").type(1101, "1/1/05").click(OK).answer("There are no students");
  ui.type(1101, "2/30/03").click(1062).type("Births").click(OK);
  ui.check([&] { EXPECT_FALSE(ui.enabled(1062)); }).click(OK).system("print", "all").click(OK);
  Office_CustomLabels();
  EXPECT_THAT(ui.printed, ElementsAre(ElementsAre("Dahl, Ann"), ElementsAre("Berg, Ann")));
  ui.doubleClick(2601, 0).key("Tab").click(2402).key("Esc").answer("Save changes?", "Cancel").click(OK).click(OK);
  ui.system("print", "all").click(OK).key("Esc").answer("Save changes?", "No");  // the window stays open
  Office_CustomLabels();
  EXPECT_EQ(SettingsText_Fetch("Births"),
            "Custom_Labels_Report_Settings_File\tV1.0\rSort1\tAdvisor #\rSort2\tBirth Date\rBirthdate2\tyymmdd\r"
            "Select0\tRanges\rSelect1\tBirth Date\rFrom1\t03/02/2003\rTo1\t\rSelect2\tNone\rLabelSize\t1\r"
            "LabelPick\tName (LFM),1,0.000\r");
}

TEST_F(Labels, StoredSettingsTellWhatIsLost) {
  SessionPrivileges.Sensitive = 3;
  const std::pair<const char*, const char*> cases[] = {
      {"LabelPick\tGone,1,0\rLabelPick\tGrade,1,0\r", "Some items in this file are currently unavailable."},
      {"Colour\tred\rLabelPick\tGrade,1\rLabelPick\tGrade,1,0\r", "Unknown record type in Report Settings file."},
      {"LabelPick\tGrade,1,0\rLabelPick\tNa", "It is incomplete or damaged."}};
  for (const auto& [records, message] : cases) {
    UiScript ui;
    ui.answer(message);
    EXPECT_EQ(ReportSettings_ReadLabels(std::string("Header\r") + records, BuildLabelFieldList()),
              (Label{.items = {{FieldId::Grade}}}));
  }
  std::string tooMany = "Header\r";
  for (std::size_t n = 0; n <= MaxLabelItems; ++n) tooMany += "LabelPick\tGrade,1,0\r";
  EXPECT_EQ(ReportSettings_ReadLabels(tooMany, BuildLabelFieldList())->items.size(), MaxLabelItems);
}

TEST_F(Labels, WhatTheUserMayNotSeeStaysInTheSettings) {
  SessionPrivileges.Sensitive = 3;
  SessionPrivileges.StudentGeneralData = 1;
  add("Berg");
  const std::string stored =
      "Custom_Labels_Report_Settings_File\tV1.0\rSort1\tLunch Status\rSort2\tAdvisor #\rSelect0\tRanges\r"
      "Select1\tLunch Status\rFrom1\tF\rTo1\tR\rSelect2\tNone\rLabelSize\t1\r"
      "LabelPick\tLunch Status,2,0.000\rLabelPick\tGrade,1,0.000\r";
  ASSERT_EQ(SaveSetting(SettingsKind::Labels, "Free", stored, false), Stored::Yes);
  UiScript ui;
  ui.doubleClick(2601, 0).answer("Some items in this file are currently unavailable.").click(OK);
  ui.check([&] { EXPECT_FALSE(ui.visible(2701) || ui.visible(2703)); }).click(OK);
  ui.answer("you need access to Sensitive").pick(2704, "Grade").type(1103, "9").click(1062).type("Free").click(OK);
  ui.answer("replace", "Yes").key("Escape");
  Office_CustomLabels();
  std::string expected = stored;
  expected.replace(expected.find("None\r"), 5, "Grade\rFrom2\t9\rTo2\t\r");
  EXPECT_EQ(SettingsText_Fetch("Free"), expected);
}

TEST_F(Labels, MailGoesToEachFamilyOnce) {
  written(SqlInsert_Contacts(errors, {1, "Ms.", "Eve", "Berg", "1 Elm St", "Ely", "MN", "55731"}));
  written(SqlInsert_Contacts(errors, {2, "Mr.", "Tom", "Berg", "2 Oak St", "Ada", "MN", "55001"}));
  const std::uint32_t berg = add("Berg");
  mailTo(berg, {1, 2});
  mailTo(add("Dahl"), {1});
  addCourses();
  schedule(berg, {{12, 1}});
  SessionPrivileges.Schedules = 3;
  UiScript ui;
  ui.check([&] { EXPECT_FALSE(ui.enabled(2405)); }).click(Cancel);
  Office_MailingLabels();
  SessionPrivileges.Schedules = 2;
  OpenBuilding(0);  // its schools each number their own courses and advisors
  ui.check([&] { EXPECT_FALSE(ui.enabled(2404) || ui.enabled(2405)); });
  ui.type(1102, "5").click(OK).answer("has a student number up to 5.").click(Cancel);
  Office_MailingLabels();
  OpenBuilding(1);
  ui.click(2403).type(1101, "KG").type(1102, "12").click(OK).click(1001).click(1003).click(OK).click(OK);
  ui.system("print", "all").click(OK);
  Office_MailingLabels();
  EXPECT_THAT(ui.printed, ElementsAre(ElementsAre("Mr. Tom Berg | Ms. Eve Berg", "2 Oak St | 1 Elm St",
                                                  "Ada, MN  55001 | Ely, MN  55731")));

  ui.printed.clear();
  ui.click(2405)
      .click(OK)
      .answer("Enter the number of a course.")
      .type(1105, "12")
      .check([&] { EXPECT_EQ(ui.text(2502), "ALGEBRA"); })
      .click(OK);
  ui.click(2402).click(1002).click(2405).click(OK).system("print", "all").click(OK);
  Office_MailingLabels();
  EXPECT_THAT(ui.printed, ElementsAre(ElementsAre("Ann Berg | #1001", "2 Oak St", "Ada, MN  55001"),
                                      ElementsAre("Ann Berg | #1001", "1 Elm St", "Ely, MN  55731")));
}
}  // namespace
