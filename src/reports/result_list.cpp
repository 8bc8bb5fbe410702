#include "reports/result_list.h"

#include "platform/dialogs.h"
#include "platform/lists.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"

namespace {
constexpr ItemId text = 2501, list = 2601, printButton = 1061;
const std::vector<ListColumn<std::string>> columns = {{.text = [](const std::string& row) { return row; }}};

Report reportOf(const ResultList& results) {
  ReportDescription description{.name = results.title, .titles = {results.printedTitle}};
  if (!results.fileName.empty())
    description.textFile = [&results] { WriteTextFile(columns, results.rows, results.fileName); };
  Report report(std::move(description));
  for (int count = 0; const std::string& row : results.rows) {
    if (count++ % results.pageRows == 0) report.newPage();
    report.line({row.empty() ? " " : row, 5});
  }
  return report;
}
}  // namespace

void ResultList_Print(const ResultList& results) { reportOf(results).draw(); }

void RunResultList(const ResultList& results) {
  const DlgScope window(246);
  Win_SetTitle(window, results.title);
  DlgItem_SetText(text, results.text);
  DlgItem_Show(text, !results.text.empty());
  RowList<std::string> rows(list, columns);
  rows.Show(results.rows.empty() ? std::vector{results.none} : results.rows);
  DlgItem_Enable(printButton, !results.rows.empty());
  Win_Show(window);
  if (results.whenShown) results.whenShown();
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == OK) return;
    if (hit == printButton) reportOf(results).print();
  }
}
