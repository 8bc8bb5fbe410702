#include "platform/find_field.h"

#include <gmock/gmock.h>

#include <QClipboard>
#include <QTest>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/qt/ui.h"
#include "platform/text.h"
#include "support/ui_script.h"

namespace {
constexpr ItemId find = 1101, check = 1001, goesOn = 99;
}

TEST(FindField, IsSettledBeforeAKeyOrAClickTakesEffect) {
  for (const bool clicks : {true, false}) {
    UiScript ui;
    ui.type(find, "a");
    clicks ? ui.click(check) : ui.key("Tab");
    ui.click(OK);
    const DlgScope dialog(90001);
    FindField_Settle(find, goesOn);
    std::vector<ItemId> hits;
    while (hits.empty() || hits.back() != OK) {
      hits.push_back(Dlg_Modal());
      if (hits.back() != goesOn) continue;
      EXPECT_EQ(DlgItem_WithFocus(), find);
      EXPECT_FALSE(DlgItem_GetCheck(check));
    }
    EXPECT_EQ(std::ranges::count(hits, goesOn), 1);
    EXPECT_EQ(DlgItem_GetCheck(check), clicks);
  }
}

TEST(FindField, HearsOnceOfEachTextThatTheUserMakes) {
  const struct {
    const char* keys;
    std::vector<std::string> heard;
  } cases[] = {{"101 Return Return", {"101"}},
               {"Ctrl+V Return", {"104233"}},
               {"101 Return Ctrl+Z Return 102 Return", {"101", "102"}},  // nothing comes back
               {"101 Return Ctrl+Z 101 Return", {"101", "101"}}};
  for (const auto& [keys, heard] : cases) {
    QGuiApplication::clipboard()->setText("104233\r\n");  // a spreadsheet cell
    UiScript ui;
    ui.stream(keys, UiScript::OneByOne).click(OK);
    const DlgScope dialog(90001);
    FindField_Settle(find, goesOn);
    DlgItem_SetText(find, "100");
    DlgItem_SelectText(find);
    std::vector<std::string> texts;
    for (ItemId hit = 0; hit != OK;)
      if ((hit = Dlg_Modal()) == goesOn) {
        texts.push_back(DlgItem_GetText(find));
        DlgItem_SelectText(find);
      }
    EXPECT_EQ(texts, heard) << keys;
  }
}

TEST(FindField, IsRefusedOnceAndThenLeft) {
  UiScript ui;
  ui.type(find, "a").click(check).answer("nobody").check(
      [] { EXPECT_TRUE(DlgItem_WithFocus() == find && !DlgItem_GetCheck(check)); });
  ui.click(check).click(OK);
  const DlgScope dialog(90001);
  FindField_Settle(find, goesOn);
  for (ItemId hit = 0; hit != OK;)
    if ((hit = Dlg_Modal()) == goesOn) DlgItem_Refuse(find, "nobody");
  EXPECT_TRUE(DlgItem_GetCheck(check));
}

TEST(FindField, FollowsAClickOnASaveThatIsGreyAsItFollowsItsLetter) {
  UiScript ui;
  ui.click(check).check([] {
    for (auto* button : Dlg_Front()->findChildren<QPushButton*>())
      if (!button->isEnabled())
        QTest::mouseClick(Dlg_Front()->windowHandle(), Qt::LeftButton, {}, button->geometry().center());
    EXPECT_EQ(DlgItem_WithFocus(), find);
  });
  ui.click(OK);
  const DlgScope dialog(90001);
  FindField_Settle(find, goesOn);
  DlgItem_SetText(Cancel, "&Save");
  DlgItem_Enable(Cancel, false);
  while (Dlg_Modal() != OK) {}
}

// A user who forgets Return types the next student's number after a value, also in a dialog over the window.
TEST(FindField, AsksOnceAboutAnothersNumberBehindAValue) {
  const struct {
    const char* typed;
    bool asks;
  } cases[] = {{"Hall10012", true}, {"Hall10013", false}, {"10012", false}, {"Room 103", false}, {"A12", false}};
  for (const auto& [typed, asks] : cases)
    for (const bool isOver : {false, true}) {
      UiScript ui;
      ui.type(1102, typed).key("Tab");
      if (asks) ui.answer("ends in the number of Lee, Ann").key("Tab");
      ui.check([] { EXPECT_NE(DlgItem_WithFocus(), 1102); }).click(OK);
      const DlgScope window(90001);
      FindField_Settle(find, goesOn, 0, [](int number) { return number == 10012 ? "Lee, Ann" : ""; });
      std::optional<DlgScope> over;
      if (isOver) over.emplace(90001);
      while (Dlg_Modal() != OK) {}
      EXPECT_EQ(DlgItem_GetText(1102), typed);
    }
}

TEST(FindField, FindsNamesAsPeopleTypeThem) {
  const std::vector<std::string> names = {"GARCIA, ZOE", "GARCIA LOPEZ, ANA", "MU\xD1OZ, ANA", "O'BRIEN, JO",
                                          "O'BRIENSON, JO"};
  constexpr int count = 5;
  const auto key = [&](int n) { return names[static_cast<std::size_t>(n)]; };
  struct {
    const char* typed;
    int found;
    bool isOnly = true;
  } const cases[] = {
      {"garcia", 0, false},       {"garcia l", 1}, {"garcia,z", 0}, {"Garcia Z", 0},     {"munoz", 2},
      {"mu\xF1oz, a", 2},         {"obrien j", 3}, {"o'brien", 3},  {"o'bri", 3, false}, {"a", -1, false},
      {"garciaz zoe", -1, false}, {"", -1, false}, {"?", -1, false}};
  for (const auto& [typed, found, isOnly] : cases) {
    EXPECT_EQ(Find_Name(count, key, typed), found) << typed;
    EXPECT_EQ(Find_IsOnly(found, count, key, typed), isOnly) << typed;
  }
}

TEST(FindField, KnowsAThingByItsWholeName) {
  const std::vector<std::string> names = {"ALGEBRA", "ALGEBRA II", "ART I", "ART II", "CHOIR", "CHOIR", "A+", "A-"};
  const auto key = [&](int n) { return names[static_cast<std::size_t>(n)]; };
  struct {
    const char* typed;
    bool isOnly;
  } const cases[] = {{"algebra", true}, {"alg", false},   {"algebra i", true},
                     {"art", false},    {"choir", false}, {"a-", true}};
  for (const auto& [typed, isOnly] : cases)
    EXPECT_EQ(Find_IsOnly(Find_Name(8, key, typed), 8, key, typed), isOnly) << typed;
}
