// Lays out reports: the page procedure draws, pages break, headers are repeated.
#include "platform/print.h"

#include <cmath>

#include "platform/drawing.h"
#include "platform/print_stop.h"
#include "platform/text.h"

PrintJobState PrintJob;
const char* const PageCount = "\x01#\x01";
const char* const PageOfPages = "\x01p\x01";

namespace {

constexpr int Dpi = 600;
int shiftWhenPrinted = 0;
bool stopped = false;

// The document that a page procedure is drawing.
struct Layout {
  Document document;
  Drawing plain;  // in the body font, for headers
  std::function<void()> header;
  bool inHeader = false;
  std::size_t headerItems = 0;  // what the header of this page drew, and where it ended
  int headerEnd = 0;
  bool ownHeader = false;     // set on this page, not repeated
  bool anything = false;      // except headers
  bool startsNewJob = false;  // the next page does

  Page& page() { return document.pages.back(); }
  bool drawn() { return page().items.size() > headerItems; }
  bool fresh() { return !drawn() && PrintJob.lineY <= headerEnd; }
};
Layout* layout = nullptr;

class LayoutScope {
 public:
  explicit LayoutScope(Layout& next) : before_(std::exchange(layout, &next)) {}
  ~LayoutScope() { layout = before_; }
  LayoutScope(const LayoutScope&) = delete;
  LayoutScope& operator=(const LayoutScope&) = delete;

 private:
  Layout* before_;
};

void DrawPlain(const std::function<void()>& draw) {
  if (!draw) return;
  Drawing plain = layout->plain;
  plain.page = &layout->page();
  const DrawingScope on(std::move(plain));
  layout->inHeader = true;
  draw();
  layout->inHeader = false;
}

void DrawHeader() {
  PrintJob.lineY = PrintJob.topMargin + PrintJob.ascent;
  DrawPlain(layout->header);
  layout->headerItems = layout->page().items.size();
  layout->headerEnd = PrintJob.lineY;
}

void BeginPage() {
  auto& pages = layout->document.pages;
  const std::size_t expected = pages.empty() ? 0 : pages.back().items.size();
  pages.emplace_back().newJob = std::exchange(layout->startsNewJob, false);
  pages.back().items.reserve(expected);
  Drawing_Now().page = &pages.back();
  PrintJob.page = static_cast<int>(pages.size());
  layout->ownHeader = false;
  DrawHeader();
}

void EndPage() {
  layout->anything |= layout->drawn();
  layout->page().items.shrink_to_fit();  // thousands of pages are kept, and long ones follow short ones
}

void SetMetrics(const PageSetup& setup, int shift) {
  const int margin = static_cast<int>(std::lround(setup.margin * Dpi));
  const int across = static_cast<int>(std::lround((setup.landscape ? setup.height : setup.width) * Dpi));
  const int down = static_cast<int>(std::lround((setup.landscape ? setup.width : setup.height) * Dpi));
  const TextMetrics body = Text_GetMetrics();
  const int charWidth = static_cast<int>(body.average * 1.35);
  PrintJob = {.pageRect = {-margin, -margin, across - margin, down - margin},
              .leftMargin = shift * charWidth,
              .pageWidth = across - 2 * margin,
              .pageHeight = down - 2 * margin,
              .textLeft = (shift + 1) * charWidth,
              .ascent = body.ascent,
              .lineHeight = body.lineHeight(),
              .charWidth = charWidth,
              .bodyPoints = setup.bodyPoints};
}

bool IsPageOfPages(const auto& item) {
  const auto* drawn = std::get_if<DrawnText>(&item);
  return drawn && drawn->text == PageOfPages;
}

// The ? of "Page 3 of ?" is known now. The text stays aligned at the same side.
void FillInPageCount(Document& document) {
  const std::string count = std::to_string(document.pages.size());
  if (document.pages.size() == 1)
    std::erase_if(document.pages[0].items, [](auto& item) { return IsPageOfPages(item); });
  for (int number = 0; Page & page : document.pages) {
    ++number;
    for (auto& item : page.items) {
      auto* drawn = std::get_if<DrawnText>(&item);
      if (IsPageOfPages(item)) drawn->text = Fmt("Page %d of %s", number, PageCount);
      const std::size_t at = drawn ? drawn->text.find(PageCount) : std::string::npos;
      if (at == std::string::npos) continue;
      drawn->text.replace(at, std::string_view(PageCount).size(), count);
      Drawing_Now().font = drawn->font;
      const int more = Text_PixelWidth(drawn->text) - drawn->place.width();
      if (drawn->align != Align::Left) drawn->place.left -= drawn->align == Align::Center ? more / 2 : more;
      drawn->place.right = drawn->place.left + Text_PixelWidth(drawn->text);
    }
  }
}

}  // namespace

PageSetup PageSetup_FromText(std::string_view text) {
  PageSetup setup{.landscape = text.starts_with('L')};
  if (text.size() >= 3 && text[1] == '|' && std::atoi(std::string(text.substr(2)).c_str()) == 5) setup.height = 14;
  return setup;
}

void Print_SetShift(int charWidths) { shiftWhenPrinted = charWidths; }
int Print_Shift() { return shiftWhenPrinted; }

Document PrintJob_LayOut(const std::function<void()>& page, const PageSetup& setup, bool forPrinter) {
  const DrawingScope drawing{Drawing(Dpi)};
  Text_SetFontSet(setup.narrow && Text_FontExists("Arial Narrow") ? "Arial Narrow" : "Arial", setup.bodyPoints * 10);
  Layout next{.document = {setup, {}}, .plain = Drawing_Now()};
  const LayoutScope on(next);
  SetMetrics(setup, forPrinter ? shiftWhenPrinted : 0);
  stopped = false;
  BeginPage();
  page();
  EndPage();
  if (!next.anything || stopped)
    next.document.pages.clear();
  else if (!next.drawn() && !next.ownHeader)
    next.document.pages.pop_back();
  FillInPageCount(next.document);
  return std::move(next.document);
}

void PrintJob_Stop() { stopped = true; }
bool PrintJob_WasStopped() { return stopped; }

void ReportText_At(int x, Align align, std::string_view text) { Text_Draw(x, PrintJob.lineY, text, align); }

void ReportText_SetSize(int tenthsOfPoint) {
  if (layout) Text_SetFontSet(layout->plain.set.family, tenthsOfPoint ? tenthsOfPoint : 10 * PrintJob.bodyPoints);
}

void ReportLine_Rule(Color color) {
  const int y = PrintJob.lineY + PrintJob.lineHeight / 5;
  const Drawing& now = Drawing_Now();
  if (now.page)
    now.page->items.emplace_back(DrawnLine{{PrintJob.leftMargin, y}, {PrintJob.pageWidth, y}, now.penWidth, color});
}

void ReportLine_Next() {
  if (!layout || layout->inHeader) return;
  EndPage();
  BeginPage();
}

void ReportPage_SetHeader(std::function<void()> header) {
  if (!layout) return;
  layout->header = std::move(header);
  if (!layout->fresh()) return DrawPlain(layout->header);
  layout->page().items.clear();  // the former header, which the page began with
  layout->ownHeader = true;
  DrawHeader();
}

void ReportPage_Keep() {
  if (layout) layout->anything = layout->ownHeader = true;
}

void ReportPage_Need(double lines) {
  if (layout && !layout->fresh() && PrintJob.pageHeight - PrintJob.lineY < PrintJob.lineHeight * lines)
    ReportLine_Next();
}

void PrintJob_RestartDoc() {
  if (!layout) return;
  if (layout->fresh() && layout->document.pages.size() > 1)
    layout->page().newJob = true;
  else
    layout->startsNewJob = true;
}
