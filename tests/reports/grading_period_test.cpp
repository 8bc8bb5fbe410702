#include "reports/grading_period.h"

#include <gtest/gtest.h>

#include "platform/dialogs.h"
#include "session/built_in_menus.h"
#include "support/ui_script.h"

namespace {
constexpr ItemId systems = 2701, first = 2401;

std::string Offered(const UiScript& ui) {
  std::string texts;
  for (ItemId radio = first; radio < first + 6; ++radio)
    if (ui.visible(radio)) texts += ui.text(radio) + (Radio_Get(first, 6) == radio - first + 1 ? "*," : ",");
  return texts;
}
}  // namespace

TEST(GradingPeriod, FollowsTheMarkingSystem) {
  BuildPopupMenus();
  UiScript ui;
  const auto expect = [&](const char* texts) { return [&ui, texts] { EXPECT_EQ(Offered(ui), texts); }; };
  ui.check(expect("Hex 1,Hex 2,Hex 3,Hex 4,Hex 5*,Hex 6,"))
      .pick(systems, "Quarters")
      .check(expect("Qtr 1*,Qtr 2,Qtr 3,Qtr 4,"))
      .click(first + 2)
      .click(first + 2)
      .pick(systems, "Trimesters")
      .check(expect("Tri 1*,Tri 2,Tri 3,"))
      .pick(systems, "Semesters")
      .check(expect("Sem 1*,Sem 2,"))
      .click(first + 1)
      .click(OK);
  const PeriodItems items{systems, first};
  int system = 4, period = 5, changes = 0;
  const DlgScope dlg(90061);
  GradingPeriod_Show(items, system, period);
  Win_Show(dlg);
  for (ItemId hit = 0; hit != OK;) {
    hit = Dlg_Modal();
    changes += GradingPeriod_Accept(items, hit, system, period);
  }
  EXPECT_EQ(system, 2);
  EXPECT_EQ(period, 2);
  EXPECT_EQ(changes, 5);
  GradingPeriod_Show({.popup = systems, .firstRadio = first, .withYear = true}, 2, 3);
  EXPECT_EQ(Offered(ui), "Sem 1,Sem 2,Year*,");
}
