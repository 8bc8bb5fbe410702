#include "state/iowa/preschool.h"

#include <gtest/gtest.h>

#include "session/session.h"
#include "support/ui_script.h"

namespace {
class PreschoolTest : public testing::Test {
 protected:
  void SetUp() override { StateSelector = Iowa; }
  void TearDown() override { StateSelector = Minnesota; }
  UiScript ui;
};

TEST_F(PreschoolTest, ProgramsAndFunds) {
  GeneralStudentRow general{.PreschoolProgramTwoHours = 50};
  EXPECT_EQ(FormatPreschoolSummary(general), "PK: ");
  ui.type(1133, "100").key("Tab").answer("less than or equal to 99.9").check([&] { EXPECT_EQ(ui.text(1133), "5.0"); });
  ui.type(1124, "Monday and Wednesday,").answer("Length of this comment must not exceed 20 characters.");
  ui.type(1123, "12.38").pick(2722, 2);
  ui.check([&] { EXPECT_EQ(ui.text(1123), "12.4"); }).pick(2706, 2).pick(2707, 2).click(OK);
  EXPECT_TRUE(EditPreschoolDataDialog(general, {}));
  EXPECT_EQ(general.PreschoolProgramOneHours, 124);
  EXPECT_EQ(general.PreschoolProgramTwoHours, 50);
  EXPECT_EQ(general.PreschoolProgramOneSession, "Monday and Wednesday");
  EXPECT_TRUE(FormatPreschoolSummary(general).ends_with("    PK Funds: TI SWVPP")) << FormatPreschoolSummary(general);
}
}  // namespace
