// From a page procedure to paper: preview, print dialog, and the job that the user can stop.
#include <malloc.h>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/drawing.h"
#include "platform/files.h"
#include "platform/print_question.h"
#include "platform/print_stop.h"
#include "platform/progress.h"
#include "platform/qt/print.h"

namespace {

constexpr int mostPreviewed = 32767;

std::function<bool(int)> mayPrint;

// Declare it before a document, to end after it. The heap would keep the memory of thousands of pages until the program
// ends, and the text file that may follow could not use it. A small report's memory stays: getting it from the system
// again takes longer than the next report's work.
struct GivesMemoryBack {
  ~GivesMemoryBack() {
    constexpr std::size_t much = 100 << 20;
    if (mallinfo2().fordblks > much) malloc_trim(0);
  }
};

void TellRefused(const PageSetup& setup, int error) {
  if (!setup.narrow) return WarningBox(Fmt("An error occurred while attempting to print.  Error #%d.", error));
  std::string text = "An error occurred while attempting to print.";
  if (setup.height != 11) text += "  The selected printer might not support the form size you selected.";
  WarningBox(text);
}

// Spool documents are handed over whole, one after the other: what is stopped or refused is not printed in part.
Printed Send(const Document& document, const PrintOrder& order) {
  constexpr ItemId stop = 102;
  const int last = std::min(order.last, static_cast<int>(document.pages.size()));
  if (mayPrint && order.file.empty() && !mayPrint(last - order.first + 1)) return Printed::No;
  const QString name = MainWindow() ? MainWindow()->windowTitle() : QString();
  std::optional<DlgScope> progress(std::in_place, 410);
  Win_Show(*progress);
  for (int first = order.first, next; first <= last; first = next) {
    next = first + 1;
    while (next <= last && (!order.file.empty() || !document.pages[next - 1].newJob)) ++next;
    const QByteArray pdf = Document_Pdf(document, first, next - 1, [] { return Dlg_Poll() != stop; });
    if (pdf.isEmpty()) return Printed::No;
    if (!order.file.empty()) {
      const OSErrorCode error = File_Replace(order.file, {pdf.data(), static_cast<std::size_t>(pdf.size())});
      progress.reset();
      if (!File_ReportOSError(error)) return Printed::No;
    } else if (driver && order.printer.empty()) {
      driver->Printed({document.pages.begin() + first - 1, document.pages.begin() + next - 1});
    } else if (const int error = Spooler_Print(order, pdf, name)) {
      progress.reset();
      TellRefused(document.setup, error);
      return Printed::No;
    }
  }
  return order.first <= last ? Printed::Yes : Printed::No;
}

bool IsEmpty(const Document& document) {
  if (document.pages.empty() && !PrintJob_WasStopped()) WarningBox("There are no pages in this document.");
  return document.pages.empty();
}

bool Show(const Document& document, const PrintOptions& options, std::string_view button = {}) {
  if (IsEmpty(document)) return false;
  if (document.pages.size() <= mostPreviewed) return PrintPreview_Show(document, options.title, button);
  WarningBox("The document is too large to preview on the screen.");
  return true;
}

// `document` was made for the preview, or for paper.
Printed Print(const std::function<void()>& page, const PrintOptions& options, Document document, bool forPrinter) {
  const PrintOrder order = PrintDialog_Ask(options.setup, options, static_cast<int>(document.pages.size()));
  if (order.what != Printed::Yes) return order.what;
  if (order.setup != options.setup || (!forPrinter && Print_Shift())) {
    document = {};  // never two of them in memory
    document = PrintJob_LayOut(page, order.setup, true);
  }
  return Send(document, order);
}

}  // namespace

BeforePrinting::BeforePrinting(std::function<bool(int)> goOn) { mayPrint = std::move(goOn); }
BeforePrinting::~BeforePrinting() { mayPrint = {}; }

Printed PrintJob_Print(const std::function<void()>& page, const PrintOptions& options) {
  const GivesMemoryBack atTheEnd;
  Document document = PrintJob_LayOut(page, options.setup, true);
  return IsEmpty(document) ? Printed::No : Print(page, options, std::move(document), true);
}

bool PrintJob_Show(const std::function<void()>& page, const PrintOptions& options, std::string_view button) {
  const GivesMemoryBack atTheEnd;
  return Show(PrintJob_LayOut(page, options.setup, false), options, button);
}

Printed PrintJob_Preview(const std::function<void()>& page, const PrintOptions& options) {
  const GivesMemoryBack atTheEnd;
  Document document = PrintJob_LayOut(page, options.setup, false);
  if (!Show(document, options)) return Printed::No;
  return Print(page, options, std::move(document), false);
}
