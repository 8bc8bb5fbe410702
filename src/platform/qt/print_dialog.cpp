// The system's print dialog. Its QPrinter only holds what the user chooses: the pages go to the spooler from here,
// because QPrinter can't be stopped without printing what it has, and doesn't tell when the spooler refuses.
#include <QtPrintSupport>

#include "platform/alerts.h"
#include "platform/qt/print.h"

namespace {

PageSetup SetupOf(const QPageLayout& layout, PageSetup setup) {
  const QSizeF size = layout.pageSize().size(QPageSize::Inch);
  setup.width = size.width();
  setup.height = size.height();
  setup.landscape = layout.orientation() == QPageLayout::Landscape;
  return setup;
}

// A test's answer: "all", "3" or "2-5", "text", "html", "L|5" for other paper, "/path" of a file, "printer NAME".
PrintOrder Played(const std::string& answer, PrintOrder order) {
  if (answer.empty()) return order;
  order.what = answer == "text" ? Printed::TextFile : answer == "html" ? Printed::HtmlFile : Printed::Yes;
  if (answer.starts_with('/'))
    order.file = answer;
  else if (answer.starts_with("printer "))
    order.printer = answer.substr(8);
  else if (answer.find('|') == 1)
    order.setup = PageSetup_FromText(answer);
  else if (const int from = std::atoi(answer.c_str())) {
    order.first = order.last = from;
    if (const auto dash = answer.find('-'); dash != answer.npos) order.last = std::atoi(answer.c_str() + dash + 1);
  }
  return order;
}

std::vector<std::pair<std::string, std::string>> SpoolerSettings(const QPrinter& printer, const QPageLayout& layout) {
  const bool landscape = layout.orientation() == QPageLayout::Landscape;
  const bool both = printer.duplex() != QPrinter::DuplexNone;
  const bool shortSide =
      printer.duplex() == QPrinter::DuplexShortSide || (printer.duplex() == QPrinter::DuplexAuto && landscape);
  std::vector<std::pair<std::string, std::string>> settings = {{"media", layout.pageSize().key().toStdString()},
                                                               {"sides", !both       ? "one-sided"
                                                                         : shortSide ? "two-sided-short-edge"
                                                                                     : "two-sided-long-edge"}};
  if (landscape) settings.emplace_back("landscape", "");
  if (printer.pageOrder() == QPrinter::LastPageFirst) settings.emplace_back("outputorder", "reverse");
  if (printer.copyCount() > 1) {
    settings.emplace_back("copies", std::to_string(printer.copyCount()));
    if (printer.collateCopies()) settings.emplace_back("Collate", "True");
  }
  // What the dialog's "Properties" know of this printer: names and values in turn.
  constexpr auto ofSpooler = static_cast<QPrintEngine::PrintEnginePropertyKey>(0xfe00);
  const QStringList more = printer.printEngine()->property(ofSpooler).toStringList();
  for (int i = 0; i + 1 < more.size(); i += 2) settings.emplace_back(more[i].toStdString(), more[i + 1].toStdString());
  return settings;
}

}  // namespace

PrintOrder PrintDialog_Ask(const PageSetup& setup, const PrintOptions& options, int pages) {
  PrintOrder order{.setup = setup};
  if (driver) return Played(driver->System("print", Fmt("%d pages", pages)), order);

  if (setup.narrow && QPrinterInfo::defaultPrinterName().isEmpty())
    WarningBox(
        "There was a problem obtaining information about the default printer.  "
        "Please check that you have the correct printer set as the default printer.");
  QPrinter printer;
  printer.setResolution(600);
  printer.setFullPage(true);
  printer.setPageLayout(PageLayout_Of(setup));
  const QPageLayout before = printer.pageLayout();

  QPrintDialog dialog(&printer);
  dialog.setOptions(QPrintDialog::PrintToFile | QPrintDialog::PrintPageRange | QPrintDialog::PrintCollateCopies |
                    QPrintDialog::PrintShowPageSize);
  dialog.setMinMax(1, pages);
  dialog.setFromTo(1, pages);
  for (const char* broken : {"pagesRadioButton", "pagesLineEdit"})  // "Pages 1,3-5" refuses every entry
    if (auto* widget = dialog.findChild<QWidget*>(broken)) widget->hide();
  auto* buttons = dialog.findChild<QDialogButtonBox*>({}, Qt::FindDirectChildrenOnly);
  const auto offer = [&](bool offered, const char* text, Printed what) {
    if (!offered || !buttons) return;
    QObject::connect(buttons->addButton(text, QDialogButtonBox::ActionRole), &QPushButton::clicked, &dialog, [&, what] {
      order.what = what;
      dialog.reject();
    });
  };
  offer(options.textFile, "Export to Text file", Printed::TextFile);
  offer(options.htmlFile, "Export to HTML file", Printed::HtmlFile);
  if (Show(dialog) != QDialog::Accepted) return order;

  order.what = Printed::Yes;
  if (printer.printRange() == QPrinter::PageRange)
    std::tie(order.first, order.last) = std::pair(printer.fromPage(), printer.toPage());
  // The dialog doesn't know label forms and the like and puts another paper in their place: there the report's stays.
  const QPageLayout asked = PageLayout_Of(setup);
  const bool otherPaper = asked.pageSize().id() != QPageSize::Custom && !printer.pageLayout().isEquivalentTo(before);
  if (otherPaper) order.setup = SetupOf(printer.pageLayout(), setup);
  order.file = QFile::encodeName(printer.outputFileName()).toStdString();
  order.printer = printer.printerName().toStdString();
  order.settings = SpoolerSettings(printer, otherPaper ? printer.pageLayout() : asked);
  return order;
}
