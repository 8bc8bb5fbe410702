#pragma once
// Everything that is printed. For titles and tables use reports/table_report.h, which is built on this.
// A page procedure draws once; preview, printer, PDF and tests replay the pages.
// It may run again when the user picks other paper: read the data first, draw afterwards, change nothing.
#include <filesystem>
#include <functional>
#include <limits>
#include <string_view>
#include <vector>

#include "platform/columns.h"
#include "platform/draw.h"

struct PageSetup {  // inches
  double width = 8.5, height = 11, margin = 0.25;
  bool landscape = false, narrow = false;
  int bodyPoints = 9;
  bool operator==(const PageSetup&) const = default;
};
PageSetup PageSetup_FromText(std::string_view);  // "L|5": landscape, legal

struct Document {
  PageSetup setup;
  std::vector<Page> pages;
};

// Where the page procedure is, in units of 1/600 inch from the printable area's corner.
struct PrintJobState {
  Rect pageRect;  // the whole sheet: left and top are negative
  int page = 1;   // the page being drawn
  int leftMargin = 0, topMargin = 0, pageWidth = 0, pageHeight = 0;
  int textLeft = 0, lineY = 0;                    // where the next text goes
  int ascent = 0, lineHeight = 0, charWidth = 0;  // of the body font
  int bodyPoints = 0;
  double pixelsPerInchX = 600, pixelsPerInchY = 600;
};
extern PrintJobState PrintJob;

void ReportText_At(int x, Align, std::string_view);  // on the line at lineY
void ReportText_SetSize(int tenthsOfPoint);          // of the body font; 0: back to its own
void ReportLine_Rule(Color = PenBlack);              // across the page, just below lineY
void ReportLine_Next();                              // the page break: next page, lineY at its top, header drawn
inline void ReportLine_Down(double lines = 1) { PrintJob.lineY += static_cast<int>(lines * PrintJob.lineHeight); }
// Draws the header now and at the top of every further page. On a page with only a header, it replaces that one.
void ReportPage_SetHeader(std::function<void()>);
void ReportPage_Need(double lines);    // next page unless they fit
void ReportPage_Keep();                // this page is printed even if nothing is drawn on it
void PrintJob_RestartDoc();            // the next page starts a spool document of its own
extern const char* const PageCount;    // in a drawn text: the number of pages, filled in at the end
extern const char* const PageOfPages;  // a text of its own: "Page 3 of 24", or nothing if there is only one
constexpr int LastPage = std::numeric_limits<int>::max();

enum class Printed { No, Yes, TextFile, HtmlFile };
struct PrintOptions {
  PageSetup setup{};
  bool textFile = false, htmlFile = false;  // offers to write the report as such a file instead
  std::string_view title = {};              // of the preview's window
};
Printed PrintJob_Preview(const std::function<void()>& page, const PrintOptions& = {});
Printed PrintJob_Print(const std::function<void()>& page, const PrintOptions& = {});
// Without a window: for tests and files. No pages: nothing but headers was drawn.
Document PrintJob_LayOut(const std::function<void()>& page, const PageSetup& = {}, bool forPrinter = false);
bool Document_WritePdf(const Document&, const std::filesystem::path&, int first = 1, int last = LastPage);
void Print_SetShift(int charWidths);  // on paper, not in the preview, text starts further right: for preprinted forms
