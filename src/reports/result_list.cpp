#include "reports/result_list.h"

#include "platform/dialogs.h"
#include "platform/lists.h"
#include "platform/print.h"
#include "reports/file_layout.h"
#include "session/session.h"

namespace {
constexpr ItemId text = 2501, list = 2601, printButton = 1061;
const std::vector<ListColumn<std::string>> columns = {{.text = [](const std::string& row) { return row; }}};

void print(const ResultList& results) {
  const auto page = [&results] { ResultList_Print(results); };
  if (PrintJob_Print(page, {.textFile = !results.fileName.empty()}) == Printed::TextFile)
    WriteTextFile(columns, results.rows, results.fileName);
}
}  // namespace

void ResultList_Print(const ResultList& results) {
  ReportPage_SetHeader([&results] {
    for (const std::string& line : {ReportHeaderLine(), results.printedTitle}) {
      ReportText_At(PrintJob.textLeft, Align::Left, line);
      PrintJob.lineY += 2 * PrintJob.lineHeight;
    }
  });
  int page = PrintJob.page, onPage = 0;
  for (const std::string& row : results.rows) {
    if (onPage == results.pageRows) ReportLine_Next();
    ReportPage_Need(1);
    if (page != PrintJob.page) page = PrintJob.page, onPage = 0;
    ReportText_At(PrintJob.textLeft + 5 * PrintJob.charWidth, Align::Left, row);
    PrintJob.lineY += PrintJob.lineHeight;
    ++onPage;
  }
}

void RunResultList(const ResultList& results) {
  const DlgScope window(246);
  Win_SetTitle(window, results.title);
  DlgItem_SetText(text, results.text);
  RowList<std::string> rows(list, columns);
  rows.Show(results.rows.empty() ? std::vector{results.none} : results.rows);
  DlgItem_Enable(printButton, !results.rows.empty());
  Win_Show(window);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == OK) return;
    if (hit == printButton) print(results);
  }
}
