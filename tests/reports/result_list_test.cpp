#include "reports/result_list.h"

#include <gtest/gtest.h>

#include "platform/files.h"
#include "platform/print.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
constexpr ItemId list = 2601, printButton = 1061;
}

TEST(ResultList, IsReadPrintedAndKept) {
  const TestDistrict district;
  const fs::path file = fs::temp_directory_path() / "NotImported.txt";
  UiScript ui;
  ui.check([&] {
      EXPECT_EQ(ui.rows(list), (std::vector<std::string>{"Lee, Bo", "Vang, Mai"}));
    })
      .system("print", "text")
      .system("file", file.string())
      .click(printButton)
      .system("print", "1")
      .click(printButton)
      .click(OK);
  RunResultList({"Import", "Unable to import:", "  Not imported.", "NotImported", {"Lee, Bo", "Vang, Mai"}});
  std::string written;
  EXPECT_EQ(File_ReadAll(file, written), noErr);
  EXPECT_EQ(written, "Lee, Bo\rVang, Mai\r");
  ASSERT_EQ(ui.printed.size(), 1u);
  EXPECT_EQ(ui.printed[0].back(), "Vang, Mai");

  ui.check([&] {
      EXPECT_EQ(ui.rows(list), std::vector<std::string>{"Everyone transferred."});
      EXPECT_FALSE(ui.enabled(printButton));
    }).key("Return");
  RunResultList({.title = "Import", .none = "Everyone transferred."});
}

TEST(ResultList, PrintsSoManyRowsAPage) {
  const TestDistrict district;
  ResultList results{.printedTitle = "  Not imported.", .rows = std::vector<std::string>(105, "row")};
  const auto rowsOf = [&](const PageSetup& setup) {
    std::vector<std::ptrdiff_t> rows;
    for (const Page& page : PrintJob_LayOut([&] { ResultList_Print(results); }, setup).pages) {
      EXPECT_EQ(Page_Rows(page)[1], "  Not imported.");
      rows.push_back(std::ranges::count(Page_Rows(page), "row"));
    }
    return rows;
  };
  EXPECT_EQ(rowsOf({}), (std::vector<std::ptrdiff_t>{52, 52, 1}));
  EXPECT_GT(rowsOf({.height = 5.5}).size(), 3u) << "lower pages take fewer";
}
