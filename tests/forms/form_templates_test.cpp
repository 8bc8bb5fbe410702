#include "forms/storage/form_templates.h"

#include <gtest/gtest.h>

#include "session/right_names.h"
#include "session/rights.h"
#include "session/session.h"
#include "sql/names.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
class FormTemplates : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
  }
  void TearDown() override { SessionPrivileges = {}; }
  const TestDistrict district_;
};
}  // namespace

TEST_F(FormTemplates, AreStoredByNameForABuilding) {
  TestDatabase_Make({&names::Templates_StudentInfoForms, &names::ReportSettings});
  SaveSetting(SettingsKind::Lists, "Lunch List", "Lists_Report_Settings_File\tV1.0\r", false);
  for (const bool older : {false, true}) {
    Form form(StuInfoForms);
    form.items = {{.kind = 0, .rect = {90, 20, 10, 30}, .text = "Dear"}};
    EXPECT_EQ(WriteTemplate(form, "Card", false, older), Stored::Yes);
    EXPECT_EQ(WriteTemplate(form, "Card", false, older), Stored::NameTaken);
    form.items.push_back({.kind = 7, .rect = {0, 0, 9, 9}});
    EXPECT_EQ(WriteTemplate(form, "Card", true, older), Stored::Yes);

    Form read(StuInfoForms);
    read.name = "Card";
    ASSERT_TRUE(ReadTemplate(read, older));
    ASSERT_EQ(read.items.size(), 2u);
    EXPECT_EQ(read.items[0].text, "Dear");
    EXPECT_EQ(read.items[0].rect, (Rect{10, 20, 90, 30}));

    UiScript ui;
    ui.answer("was not found");
    read.name = older ? "Lunch List" : "Bus Card";
    EXPECT_FALSE(ReadTemplate(read, older));
    EXPECT_EQ(read.items.size(), 2u);
  }
}

TEST_F(FormTemplates, WhoMayNotSeeAnItemSavesItAsItWas) {
  TestDatabase_Make({&names::Templates_StudentInfoForms, &names::ReportSettings});
  constexpr int text = 0, conditions = 134, summary = 138;
  for (const bool older : {false, true}) {
    Form form(StuInfoForms);
    form.items = {{.kind = text, .rect = {0, 0, 9, 9}, .text = "Dear"},
                  {.kind = conditions, .rect = {0, 20, 90, 30}},
                  {.kind = summary, .rect = {0, 40, 90, 90}, .summary = {"YN", "1", "9"}},
                  {.kind = text, .rect = {0, 90, 9, 99}, .text = "Yours"}};
    ASSERT_EQ(WriteTemplate(form, "Card", true, older), Stored::Yes);
    const auto read = [&] {
      Form stored(StuInfoForms);
      stored.name = "Card";
      EXPECT_TRUE(ReadTemplate(stored, older));
      return stored;
    };
    const std::vector<FormItem> before = read().items;
    SessionPrivileges.Health = SessionPrivileges.PeriodAttendance = 3;
    UiScript ui;
    ui.answer(older ? "health data items" : "period attendance data items");  // documents begin with the summaries
    ui.answer(older ? "period attendance data items" : "health data items");
    Form seen = read();
    ASSERT_EQ(seen.items.size(), 2u);
    seen.items[1].text = "Sincerely";
    EXPECT_EQ(WriteTemplate(seen, "Card", true, older), Stored::Yes);
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    std::vector<FormItem> after = read().items;
    EXPECT_EQ(std::exchange(after[3].text, "Yours"), "Sincerely");
    EXPECT_EQ(after, before);
  }
}

TEST_F(FormTemplates, FailuresAreTold) {
  SqlErrorList e;
  SqlDefaultConnection.run(e, "DROP TABLE IF EXISTS `" + names::Templates_StudentInfoForms.text() + "`");
  Form form(StuInfoForms);
  form.name = "Card";
  UiScript ui;
  for (int n = 0; n < 2; ++n) ui.answer("templates_studentinfoforms' doesn't exist");
  EXPECT_FALSE(ReadTemplate(form));
  EXPECT_EQ(WriteTemplate(form, "Card", true), Stored::No);
}
