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

// A test's answer: "all", "3" or "2-5", "text", "html", "L|5" for other paper, "/path" of a file, "printer NAME";
// "dialog" opens the real one.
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
    settings.emplace_back("Collate", printer.collateCopies() ? "True" : "False");
  }
  // What the dialog's "Properties" know of this printer: alternating names and values.
  constexpr auto ofSpooler = static_cast<QPrintEngine::PrintEnginePropertyKey>(0xfe00);
  const QStringList more = printer.printEngine()->property(ofSpooler).toStringList();
  for (int i = 0; i + 1 < more.size(); i += 2) settings.emplace_back(more[i].toStdString(), more[i + 1].toStdString());
  return settings;
}

// Watches the paper in the dialog's "Properties". They begin with the printer's own instead of the report's, and the
// dialog takes that over even when the user never looks at them: only what was changed there counts.
class PaperWatch : public QObject {
 public:
  explicit PaperWatch(const QPageSize& asked) : asked_(asked) {}
  bool changed = false;

 private:
  bool eventFilter(QObject*, QEvent* e) override {
    if (e->type() != QEvent::ChildPolished) return false;
    const auto* properties = qobject_cast<QDialog*>(static_cast<QChildEvent*>(e)->child());
    auto* sizes = properties ? properties->findChild<QComboBox*>("pageSizeCombo") : nullptr;
    const auto* landscape = properties ? properties->findChild<QRadioButton*>("landscape") : nullptr;
    if (!sizes || !landscape) return false;
    for (int n = 0; n < sizes->count(); ++n)
      if (sizes->itemData(n).value<QPageSize>().isEquivalentTo(asked_)) {
        sizes->setCurrentIndex(n);
        break;
      }
    const auto shown = [=] { return std::pair(sizes->currentIndex(), landscape->isChecked()); };
    connect(properties, &QDialog::accepted, this, [=, this, before = shown()] { changed = shown() != before; });
    connect(properties, &QObject::destroyed, this, [this] { changed = false; });  // for another printer
    return false;
  }

  QPageSize asked_;
};

bool HasPaper(const QPrinter& printer, const QPageSize& paper) {
  const QPrinterInfo info(printer);
  return paper.id() != QPageSize::Custom || info.isNull() || info.supportsCustomPageSizes() ||
         std::ranges::any_of(info.supportedPageSizes(), [&](auto& size) { return size.isEquivalentTo(paper); });
}

void SetUp(QPrintDialog& dialog, int pages) {
  dialog.setOptions(QPrintDialog::PrintToFile | QPrintDialog::PrintPageRange | QPrintDialog::PrintCollateCopies |
                    QPrintDialog::PrintShowPageSize);
  dialog.setMinMax(1, pages);
  dialog.setFromTo(1, pages);
  for (const char* broken : {"pagesRadioButton", "pagesLineEdit"})  // "Pages 1,3-5" refuses every entry
    if (auto* widget = dialog.findChild<QWidget*>(broken)) widget->hide();
}

// Adds a button that closes the dialog to make a file instead of printing.
void Offer(QPrintDialog& dialog, const char* text, Printed what, Printed& chosen) {
  auto* buttons = dialog.findChild<QDialogButtonBox*>({}, Qt::FindDirectChildrenOnly);
  if (!buttons) return;
  QObject::connect(buttons->addButton(text, QDialogButtonBox::ActionRole), &QPushButton::clicked, &dialog,
                   [&dialog, &chosen, what] {
                     chosen = what;
                     dialog.reject();
                   });
}

QString PdfNameOf(const PrintOptions& options) {  // that is proposed
  QString name = options.title.empty() ? MainWindow_CommandText() : Q(options.title);
  name = name.replace(QRegularExpression(R"([/\\:*?"<>|])"), " ").simplified();
  return QDir::home().filePath((name.isEmpty() ? "Report" : name) + ".pdf");
}

}  // namespace

PrintOrder PrintDialog_Ask(const PageSetup& setup, const PrintOptions& options, int pages) {
  PrintOrder order{.setup = setup};
  if (driver)
    if (const std::string answer = driver->System("print", Fmt("%d pages", pages)); answer != "dialog")
      return Played(answer, order);

  static QString lastPrinter;
  QPrinter printer(QPrinterInfo::printerInfo(lastPrinter));  // or the default one
  printer.setResolution(600);
  printer.setFullPage(true);
  const QPageLayout asked = PageLayout_Of(setup);
  printer.setPageSize(asked.pageSize());  // a whole layout without margins is one that many printers refuse
  printer.setPageOrientation(asked.orientation());
  constexpr double wide = 0.5;  // nothing uses it, but paper that needs wider margins than these is refused
  printer.setPageMargins({wide, wide, wide, wide}, QPageLayout::Inch);
  printer.setDuplex(QPrinter::DuplexNone);  // whatever the copier does otherwise: two report cards could share a sheet

  QPrintDialog dialog(&printer);
  PaperWatch paper(asked.pageSize());
  dialog.installEventFilter(&paper);
  SetUp(dialog, pages);
  if (auto* file = dialog.findChild<QLineEdit*>("filename")) file->setText(PdfNameOf(options));
  if (options.textFile) Offer(dialog, "Export to &Text file", Printed::TextFile, order.what);
  if (options.htmlFile) Offer(dialog, "Export to &HTML file", Printed::HtmlFile, order.what);
  if (Show(dialog) != QDialog::Accepted) return order;

  order.file = QFile::encodeName(printer.outputFileName()).toStdString();
  if (order.file.empty() && QPrinterInfo::availablePrinterNames().isEmpty()) {
    WarningBox(
        "There was a problem obtaining information about the default printer.  "
        "Please check that you have the correct printer set as the default printer.");
    return order;
  }
  order.what = Printed::Yes;
  if (order.file.empty()) lastPrinter = printer.printerName();
  if (printer.printRange() == QPrinter::PageRange)
    std::tie(order.first, order.last) = std::pair(printer.fromPage(), printer.toPage());
  if (paper.changed) order.setup = SetupOf(printer.pageLayout(), setup);
  order.printer = printer.printerName().toStdString();
  order.settings = SpoolerSettings(printer, paper.changed ? printer.pageLayout() : asked);
  order.hasPaper = !order.file.empty() || paper.changed || HasPaper(printer, asked.pageSize());
  return order;
}
