#include "reports/label_sheets.h"

#include <gtest/gtest.h>

#include "platform/print.h"
#include "support/ui_script.h"

namespace {
constexpr LabelSheet thirty{3, 10, 2.75, 1}, ten{2, 5, 4, 2};
}

TEST(LabelSheets, StartWhereTheUserPoints) {
  UiScript ui;
  ui.click(OK).cell(1201, {1, 2}).click(OK).cell(1201, {3, 0}).key("Down").key("Right").click(OK).click(Cancel);
  EXPECT_EQ(PickLabelStartPosition(thirty), 1);
  EXPECT_EQ(PickLabelStartPosition(thirty), 6);
  EXPECT_EQ(PickLabelStartPosition(thirty), 14);
  EXPECT_EQ(PickLabelStartPosition(thirty), std::nullopt);
}

TEST(LabelSheets, FormTypeStaysChosenAfterCancel) {
  LabelForm form = SheetLabels;
  UiScript ui;
  ui.check([&] { EXPECT_FALSE(ui.visible(2501)); }).cell(1201, {2, 1}).click(OK);
  EXPECT_EQ(PickFormType(ten, form, false), 6);

  ui.click(2402).check([&] { EXPECT_FALSE(ui.visible(1201) || ui.visible(2502)); }).click(Cancel);
  EXPECT_EQ(PickFormType(ten, form, true), std::nullopt);
  EXPECT_EQ(form, PinFeedLabels);

  ui.check([&] { EXPECT_FALSE(ui.visible(1201)); }).click(2401).cell(1201, {0, 1}).click(OK);
  EXPECT_EQ(PickFormType(ten, form, false), 2) << "the way back to sheets is open";
  EXPECT_EQ(form, SheetLabels);
}

TEST(LabelSheets, FillRowsThenSheets) {
  const auto pages = PrintJob_LayOut([] {
                       LabelSheet_Run(thirty, 5, 27, [](int n, const Rect& label) {
                         Text_Draw(label.left, label.top, std::to_string(n));
                       });
                     }).pages;
  ASSERT_EQ(pages.size(), 2u);
  EXPECT_EQ(Page_Rows(pages[0]).front(), "0 | 1");
  EXPECT_EQ(Page_Rows(pages[0]).back(), "23 | 24 | 25");
  EXPECT_EQ(Page_Rows(pages[1]), std::vector<std::string>{"26"});
  const Rect first = std::get<DrawnText>(pages[0].items[0]).place, last = std::get<DrawnText>(pages[1].items[0]).place;
  EXPECT_EQ((Point{first.left - last.left, first.top - last.top}), (Point{1650, 600}));
}
