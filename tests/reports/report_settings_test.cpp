#include "reports/report_settings.h"

#include <gtest/gtest.h>

#include "session/right_names.h"
#include "session/rights.h"
#include "session/session.h"
#include "sql/names.h"
#include "sql/tables/Sql_ReportSettings.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
constexpr ItemId buildings = 2701, list = 2601, selectButton = 1061, newButton = 1062, deleteButton = 1063, name = 1101;
using Names = std::vector<std::string>;

class ReportSettings : public testing::Test {
 protected:
  ReportSettings() {
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    TestDatabase_Open();
    TestDatabase_Make({&names::ReportSettings, &names::Templates_StudentInfoForms});
    for (const char* each : {"spring", "Bus", "Lunch"}) SaveSetting(SettingsKind::Lists, each, listText, false);
    SaveSetting(SettingsKind::Labels, "Folders", "Custom_Labels_Report_Settings_File\tV1.0\r", false);
    SaveSetting(SettingsKind::Lists, "Damaged", "Lists_Report\tV2.0\r", false);
    SaveSetting(SettingsKind::StuInfoForms, "Card", "<form/>", false);
    LoggedInBuildingText = "12";
    SaveSetting(SettingsKind::StuInfoForms, "Letter", "<form/>", false);
    LoggedInBuildingText = "5";
  }
  ~ReportSettings() override { SessionPrivileges = {}; }
  static constexpr const char* listText = "Lists_Report_Settings_File\tV2.0\r";
  TestDistrict district_;
};
}  // namespace

TEST_F(ReportSettings, AreChosenAndDeletedByName) {
  UiScript ui;
  ui.check([&] {
      EXPECT_EQ(ui.rows(list), (Names{"Bus", "Lunch", "spring"}));
      EXPECT_FALSE(ui.enabled(selectButton) || ui.enabled(deleteButton) || ui.visible(buildings));
    })
      .row(list, 1)
      .click(deleteButton)
      .answer("Delete \"Lunch\"?", "No")
      .click(deleteButton)
      .answer("Delete \"Lunch\"?", "Yes")
      .check([&] { EXPECT_FALSE(ui.enabled(selectButton)); })
      .row(list, 1)
      .key("Return");
  const SettingsChoice choice = ReportSettings_Dialog(SettingsKind::Lists, true);
  EXPECT_EQ(choice.what, SettingsChoice::Chosen);
  EXPECT_EQ(choice.chosen.name, "spring");

  ui.check([&] { EXPECT_FALSE(ui.enabled(deleteButton)) << "which asks nothing"; }).key("Return");
  EXPECT_EQ(ReportSettings_Dialog(SettingsKind::Lists, true).chosen.name, "spring") << "the one of last time";
  ui.check([&] { EXPECT_FALSE(ui.visible(newButton) || ui.visible(deleteButton)); }).row(list, 0).key("Return");
  EXPECT_EQ(ReportSettings_Dialog(SettingsKind::Lists, false).chosen.name, "Bus");
  ui.key("Return");
  EXPECT_EQ(ReportSettings_Dialog(SettingsKind::Labels, true).what, SettingsChoice::New) << "nothing is selected";
  ui.key("Return");
  EXPECT_EQ(ReportSettings_Dialog(SettingsKind::Labels, false).chosen.name, "Folders")
      << "where nothing else is offered";
  EXPECT_EQ(ReportSettings_Dialog(SettingsKind::MarssLists, true).what, SettingsChoice::None);
  EXPECT_EQ(ReportSettings_PickFirst(SettingsKind::StuInfoForms)->name, "Card");
}

TEST_F(ReportSettings, FormsOfOtherBuildingsCanBeTakenNotDeleted) {
  BuildingTable[1].Name = "East/West (K-5)";
  UiScript ui;
  ui.check([&] { EXPECT_EQ(ui.rows(list), Names{"Card"}); })
      .pick(buildings, "All Buildings")
      .row(list, 1)
      .check([&] { EXPECT_FALSE(ui.enabled(newButton) || ui.enabled(deleteButton)); })
      .pick(buildings, "East-West -K-5)")
      .check([&] { EXPECT_TRUE(ui.enabled(newButton)); })
      .pick(buildings, 4)
      .doubleClick(list, 0)
      .answer("required to save changes to a new file");
  const SettingsChoice choice = ReportSettings_Dialog(SettingsKind::StuInfoForms, true, true);
  EXPECT_EQ(choice.chosen.name, "Letter");
  EXPECT_EQ(choice.chosen.building, 12);
}

TEST_F(ReportSettings, NamesAreCheckedBeforeAnythingIsStored) {
  Names stored;
  const auto store = [&](const std::string& as, bool replace, bool) {
    stored.push_back(as + (replace ? " again" : ""));
    return stored.size() == 1 ? Stored::No : SaveSetting(SettingsKind::Lists, as, listText, replace);
  };
  UiScript ui;
  ui.click(OK)
      .answer("at most 28 characters")
      .type(name, std::string(29, 'y'))
      .click(OK)
      .answer("No more than 28 characters")
      .type(name, "Report.txt")
      .click(OK)
      .answer("Special characters")
      .type(name, " ")
      .click(OK)
      .answer("Please type a name")
      .type(name, "Folders")
      .click(OK)
      .answer("already exists for Custom Labels")
      .type(name, "O'Brien.rpt  ")
      .click(OK)  // and storing it fails
      .type(name, "BUS")
      .click(OK)
      .answer("Do you want to replace it", "No")
      .check([&] { EXPECT_EQ(ui.text(name), "BUS 2"); })
      .type(name, "BUS")
      .click(OK)
      .answer("Do you want to replace it", "Yes");
  EXPECT_EQ(ReportSettings_SaveDialog(SettingsKind::Lists, std::string(35, 'x'), store), "BUS");
  EXPECT_EQ(stored, (Names{"O'Brien", "BUS again"}));

  ui.type(name, "Letter").click(OK).answer("for a different building").click(Cancel);
  EXPECT_EQ(ReportSettings_SaveDialog(SettingsKind::StuInfoForms, "", store), std::nullopt);
  EXPECT_EQ(stored.size(), 2u);
}

TEST_F(ReportSettings, WhatAnotherDeskHasSavedSinceIsNotReplacedUnseen) {
  const auto open = [](SettingsKind kind) {
    UiScript ui;
    ui.row(list, 0).click(selectButton);
    return ReportSettings_Dialog(kind, true).chosen.name;
  };
  const auto save = [](SettingsKind kind, const std::string& as, const char* asked) {
    const auto store = [&](const std::string& typed, bool replace, bool) {
      return SaveSetting(kind, typed, "mine", replace);
    };
    UiScript ui;
    ui.click(OK).answer(asked, "No").type(name, as).click(OK).answer(asked, "Yes");  // No proposes another name
    return ReportSettings_SaveDialog(kind, as, store);
  };
  for (const SettingsKind kind : {SettingsKind::Lists, SettingsKind::StuInfoForms}) {
    const std::string opened = open(kind);
    SaveSetting(kind, opened, "theirs", true);
    EXPECT_EQ(save(kind, opened, "Someone else has changed"), opened);
    EXPECT_EQ(save(kind, opened, "Do you want to replace it"), opened) << "one's own";
    EXPECT_EQ(SettingAsStored(kind, opened), "mine");
  }
}

TEST_F(ReportSettings, WhatAnotherDeskSavesDuringTheQuestionIsNotReplacedUnseen) {
  for (const SettingsKind kind : {SettingsKind::Lists, SettingsKind::StuInfoForms}) {
    const std::string as = kind == SettingsKind::Lists ? "Bus" : "Card";
    const auto store = [&](const std::string& typed, bool replace, bool) {
      return SaveSetting(kind, typed, "mine", replace);
    };
    const auto theySave = [&] { SaveSetting(kind, as, "theirs", true); };
    UiScript ui;
    ui.click(newButton);
    ReportSettings_Dialog(kind, true);
    ui.click(OK).check(theySave).answer("Do you want to replace it", "Yes").answer("Someone else has changed", "No");
    ui.check([&] { EXPECT_EQ(SettingAsStored(kind, as), "theirs"); }).click(Cancel);
    EXPECT_EQ(ReportSettings_SaveDialog(kind, as, store), std::nullopt);
  }
}

TEST_F(ReportSettings, NothingIsStoredWhileTheNameCannotBeLookedUp) {
  SqlErrorList e;
  ASSERT_EQ(SqlDefaultConnection.run(e, "DROP TABLE `" + names::ReportSettings.text() + "`"), 0);
  UiScript ui;
  ui.type(name, "Autumn").click(OK).answer("doesn't exist").click(Cancel).answer("doesn't exist").answer("deleting");
  EXPECT_EQ(ReportSettings_SaveDialog(SettingsKind::Lists, "", [](auto&, bool, bool) { return Stored::Yes; }),
            std::nullopt);
  EXPECT_EQ(ReportSettings_Dialog(SettingsKind::Lists, true).what, SettingsChoice::Cancelled);
  EXPECT_FALSE(DeleteSetting(SettingsKind::Lists, "Bus"));
}

TEST_F(ReportSettings, StayAsTheyAreForWhoMayOnlyRead) {
  SessionPrivileges.StudentGeneralData = static_cast<std::uint8_t>(RightLevel::ReadOnly);
  UiScript ui;
  ui.answer("read-only privileges").answer("read-only privileges");
  EXPECT_FALSE(DeleteSetting(SettingsKind::Lists, "Bus"));
  EXPECT_EQ(SaveSetting(SettingsKind::Lists, "Lunch", "", true), Stored::No);
  ui.row(list, 0).check([&] {
    EXPECT_EQ(ui.rows(list), (Names{"Bus", "Lunch", "spring"}));
    EXPECT_FALSE(ui.enabled(deleteButton));
  });
  ui.click(selectButton);
  EXPECT_EQ(ReportSettings_Dialog(SettingsKind::Lists, true).chosen.name, "Bus");
  EXPECT_TRUE(DeleteSetting(SettingsKind::StuInfoForms, "Card")) << "they have a right of their own";
}
