#include "reports/definition_dialog.h"

#include <gtest/gtest.h>

#include "support/ui_script.h"

namespace {
constexpr ItemId id = 1101, name = 1102;
const DefinitionText texts{"Edit Subject Area Definition", "Subject Area Name", 3, 35, [](std::string_view typed) {
                             return typed == "MA" ? "This Subject Area ID is already in use." : "";
                           }};
}  // namespace

TEST(DefinitionDialog, TakesAnIdThatIsFree) {
  std::string area, text;
  UiScript ui;
  ui.type(id, "MA ")
      .type(name, "Mathematics")
      .click(OK)
      .answer("\"MA \" can't be used here.\n\nThis Subject Area ID is already in use.")
      .type("ma ")
      .check([&] { EXPECT_EQ(ui.text(id), "ma "); })
      .click(OK);
  EXPECT_TRUE(DefinitionDialog(texts, area, text));
  EXPECT_EQ(area + text, "maMathematics");
}

TEST(DefinitionDialog, KeepsItsOwnIdAndAsksForOne) {
  std::string area = "MA", text = "Math";
  UiScript ui;
  ui.type(name, "Mathematics").click(OK);
  EXPECT_TRUE(DefinitionDialog(texts, area, text));
  EXPECT_EQ(text, "Mathematics");
  ui.click(OK).type(id, "  ").type(name, "Algebra").click(OK).answer("Enter an ID.").click(Cancel);
  for (int n = 0; n < 2; ++n) EXPECT_FALSE(DefinitionDialog(texts, area, text));
  EXPECT_EQ(area + text, "MAMathematics");
  area = text = "";
  ui.click(OK).type(name, "Algebra").click(OK).answer("Enter an ID.").type("AL").type(name, " ");
  ui.click(OK).answer("Enter a name.").type("Algebra").click(OK);
  EXPECT_FALSE(DefinitionDialog(texts, area, text));
  EXPECT_TRUE(DefinitionDialog(texts, area, text));
  EXPECT_EQ(area + text, "ALAlgebra");
}
