#include "platform/dialogs.h"

#include <gtest/gtest.h>

#include "platform/alerts.h"
#include "platform/popups.h"
#include "support/ui_script.h"

namespace {
constexpr int allItems = 90001;

std::vector<ItemId> HitsUntil(ItemId last) {
  std::vector<ItemId> hits;
  do hits.push_back(Dlg_Modal());
  while (hits.back() != last);
  return hits;
}
}  // namespace

TEST(Dialogs, HitsComeOneAtATimeInTheOrderOfWhatTheUserDid) {
  UiScript ui;
  ui.click(1001).click(2402).type(1101, "Bo").key("Tab").click(1061).key("Return");
  const DlgScope dlg(allItems);
  Win_Show(dlg);
  EXPECT_EQ(HitsUntil(OK), (std::vector<ItemId>{1001, 2402, 1101, 1101, 1101, 1102, 1061, OK}));
  EXPECT_EQ(DlgItem_GetText(1101), "Bo");
  EXPECT_TRUE(DlgItem_GetCheck(1001));
  EXPECT_EQ(Radio_Get(2401, 3), 2);
}

TEST(Dialogs, PopupReportsThenOpens) {
  Popup_Menu(4600).items = {"All", "Female", "(-", "Male"};
  UiScript ui;
  ui.pick(2701, "Male").pick(2702, 2).click(OK);
  const DlgScope dlg(allItems);
  std::int16_t gender = 1;
  Popup_Show(2701, 4600, gender);
  for (const char* text : {"Lincoln", "Washington"}) Combo_Append(2702, text);
  Win_Show(dlg);
  EXPECT_EQ(Dlg_Modal(), 2701);
  EXPECT_TRUE(Popup_TrackAtItem(2701, gender));
  EXPECT_EQ(gender, 4);
  EXPECT_EQ(HitsUntil(OK), (std::vector<ItemId>{2702, 2702, OK}));
  EXPECT_EQ(Combo_GetSelection(2702), 2);
}

TEST(Alerts, AnswerWithTheNumbersOfTheCatalogue) {
  UiScript ui;
  ui.answer("Save changes?", "Yes")
      .answer("Save changes?", "Cancel")
      .answer("Save changes?", "No")
      .answer("Delete ^1 & <b>?", "Yes");
  EXPECT_EQ(Alert_Question(9), 1);
  EXPECT_EQ(Alert_Question(9), 2);
  EXPECT_EQ(Alert_Question(9), 3);
  Alert_SetParams({"^1 & <b>", "no"});
  EXPECT_EQ(Alert_Warning(470), 2);
}
