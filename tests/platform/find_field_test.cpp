#include "platform/find_field.h"

#include <gmock/gmock.h>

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

TEST(FindField, IsLeftAfterARefusalByAClickAlone) {
  UiScript ui;
  ui.type(find, "a").click(check).answer("nobody").key("Tab").answer("nobody").key("Return").answer("nobody");
  ui.key("Alt+N");  // leads there, not on
  ui.check([] { EXPECT_TRUE(DlgItem_WithFocus() == find && !DlgItem_GetCheck(check)); }).click(check).click(OK);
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

TEST(FindField, HasNoDoubtAboutTheAnswerToAQuestion) {
  UiScript ui;
  ui.type(1102, "12345").key("Return").click(check).check([] {
    for (auto* button : Dlg_Front()->findChildren<QPushButton*>())
      if (!button->isDefault())
        QTest::mouseClick(Dlg_Front()->windowHandle(), Qt::LeftButton, {}, button->geometry().center());
  });
  ui.click(OK);
  const DlgScope dialog(90001);
  FindField_Settle(find, goesOn);
  FindField_SetStrayed(find, [](auto&, auto) { return ""; });  // it is nobody's number
  for (ItemId hit = 0; hit != OK;)
    if ((hit = Dlg_Modal()) == check) EXPECT_EQ(Alert_Question(Alert::YesNo, {"Are you sure?"}), Answer::Yes);
}

TEST(FindField, KnowsANameThatSeveralHave) {
  const std::vector<std::string> names = {"ALI, LEAH EMMA", "ALI, LEAH MAYA", "ALI, LEO", "DE LA CRUZ, JO",
                                          "DE LA CRUZ, JON"};
  const auto key = [&](int n) { return names[static_cast<std::size_t>(n)]; };
  const std::pair<const char*, bool> cases[] = {
      {"ali, leah", true}, {"Ali,Leah", true},     {"ali leah", true},        {"ali, le", false}, {"ali", false},
      {"ali,", false},     {"ali, leah m", false}, {"de la cruz, jo", false}, {"ali, leo", false}};
  for (const auto& [typed, isShared] : cases) EXPECT_EQ(Find_IsShared(5, key, typed), isShared) << typed;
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
    bool isOnly, isShared = false;
  } const cases[] = {{"algebra", true}, {"alg", true},          {"algebra i", true},
                     {"art", true},     {"choir", false, true}, {"a-", true}};
  for (const auto& [typed, isOnly, isShared] : cases) {
    EXPECT_EQ(Find_IsOnly(Find_Name(8, key, typed), 8, key, typed), isOnly) << typed;
    EXPECT_EQ(Find_IsShared(8, key, typed), isShared) << typed;
  }
}

TEST(FindField, TellsTheNextRecordFromAValue) {
  using enum StrayedName::After;
  const std::vector<std::string> others = {"5", "18", "103", "10012", "lee", "lee,ann"};
  const auto isAnother = [&](const std::string& name, bool whole) {
    return std::ranges::count(others, name) || (name == "har" && !whole);
  };
  struct {
    const char *text, *left, *ended, *anew;  // the name in it, by what the user does next
  } const cases[] = {
      {"Hall10012", "10012", "10012", "10012"},
      {"7710012", "", "10012", "10012"},
      {"10012", "", "10012", "10012"},
      {"Called home 10012", "", "10012", "10012"},
      {"2185550100har", "har", "har", "har"},
      {"5lee,ann", "lee,ann", "lee,ann", "lee,ann"},
      {"Ely lee,ann", "", "lee,ann", "lee,ann"},
      {"1.518", "", "", "18"},
      {"C1103", "", "", "103"},
      {"Elylee", "", "", "lee"},
      {"Elyhar", "", "", ""},
      {"18", "", "", ""},
      {"1.25", "", "", ""},
      {"Room 103", "", "", ""},
      {"218-555-0103", "", "", "103"},
      {"lee", "", "", ""},
      {"Fort lee", "", "", ""},
  };
  for (const auto& [text, left, ended, anew] : cases) {
    EXPECT_EQ(StrayedName::In(text, Left, isAnother), left) << text;
    EXPECT_EQ(StrayedName::In(text, Ended, isAnother), ended) << text;
    EXPECT_EQ(StrayedName::In(text, Anew, isAnother), anew) << text;
  }
  EXPECT_EQ(StrayedName::In("18", Elsewhere, isAnother), "18");
  EXPECT_EQ(StrayedName::In("Room 103", Elsewhere, isAnother), "");
}

TEST(FindField, RemindsOfANameThatStaysInTheRecordLeft) {
  const auto isAnother = [](const std::string& name, bool) { return name == "18"; };
  StrayedName strayed;
  strayed.Typed("1.518");
  EXPECT_EQ(strayed.WhyStay("18"), "");  // a weight, as far as anybody knows
  strayed.Typed("1.518");
  EXPECT_NE(strayed.WhyNot("1.518", StrayedName::Anew, isAnother), "");
  EXPECT_NE(strayed.WhyStay("18"), "");
  EXPECT_EQ(strayed.WhyStay("18"), "");  // he keeps it
}
