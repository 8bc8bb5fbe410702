#include "grades/report_cards/card_sheet.h"

#include <algorithm>

#include "grades/report_cards/format_options.h"
#include "platform/alerts.h"
#include "session/preferences.h"
#include "students/student_values.h"

namespace grades {
namespace {
constexpr double halfPage = 5.5;

// The upper edge of the sheet. The workstation's label margin corrects it for the printer's paper feed.
double formTop() {
  return ((Preferences.LabelTopMargin - 1) / 1000.0 - 0.53) * PrintJob.pixelsPerInchY + PrintJob.pageRect.top;
}

bool hasPageToItself(int formHeight) {
  return formHeight == FormHeight::Whole || formHeight == FormHeight::WithAddress;
}

void drawRule(int left, int right, int y, Color color) {
  Pen_SetColor(color);
  Pen_Move(left, y);
  Pen_Line(right, y);
  Pen_SetColor(PenBlack);
}

// Counts lines and headings.
std::ptrdiff_t lengthOf(const FormOfStudent& form) {
  return std::ssize(form.lines) +
         std::ranges::count_if(CardGrids, [&](CardGrid grid) { return !linesOfGrid(form.lines, grid).empty(); });
}
}  // namespace

int across(double inches) { return static_cast<int>(inches * PrintJob.pixelsPerInchX); }
int down(double inches) { return static_cast<int>(inches * PrintJob.pixelsPerInchY); }

void drawFitted(int x, int room, std::string_view text, Face face) {
  if (text.empty()) return;
  Text_SetFace(face);
  if (const int width = Text_PixelWidth(text); width <= room) {
    ReportText_At(x, Align::Left, text);
  } else {
    const int tenths = 10 * PrintJob.bodyPoints;
    ReportText_SetSize(std::max(tenths * room / width - 2, tenths * 3 / 4));
    Text_SetFace(face);
    Text_Draw(x, PrintJob.lineY + PrintJob.ascent - Text_GetMetrics().ascent, Text_TruncateToWidth(room, text));
    ReportText_SetSize(0);
  }
  Text_SetFace(Plain);
}

void drawAddress(const ContactRecord& contact, double top) {
  const int firstLine = static_cast<int>(formTop() + down(top) - 0.7 * PrintJob.lineHeight);
  if (PrintJob.lineY <= firstLine && contact.FamRefNum != 0) {
    PrintJob.lineY = firstLine;
    for (const std::string& line : {FormatContactName(contact), contact.Address.str(), FormatCityStateZip(contact)}) {
      ReportText_At(PrintJob.pageRect.left + across(1.25), Align::Left, line);
      PrintJob.lineY += PrintJob.lineHeight;
    }
  }
  drawRule(PrintJob.pageWidth - 2 * PrintJob.charWidth, PrintJob.pageWidth, static_cast<int>(formTop()) + down(7.37),
           PenBlack);
}

PageSetup CardPaper::setup() const {
  const double height = formHeight == FormHeight::Short ? 3.5 : formHeight == FormHeight::Half ? halfPage : 11;
  return {.height = height, .narrow = true, .bodyPoints = points};
}

CardSheet::CardSheet(const CardPaper& paper, int half)
    : paper_(paper), left_(PrintJob.leftMargin + PrintJob.charWidth / 3) {
  const int top = static_cast<int>(formTop()) + half * down(halfPage);
  const double height = paper.formHeight == FormHeight::Short ? 3.5 : hasPageToItself(paper.formHeight) ? 10 : halfPage;
  bottom_ = std::min(top + down(height), PrintJob.pageHeight);
  if (paper.formHeight == FormHeight::TwoUp) {
    PrintJob.lineY = top + PrintJob.ascent + down(0.51);
  } else {
    PrintJob.lineY =
        PrintJob.topMargin + PrintJob.ascent + (hasPageToItself(paper.formHeight) ? down(paper.letterhead) : 0);
    nextLine();
  }
}

void CardSheet::drawForms(const CardPaper& paper, int count, const std::function<void(int, CardSheet&)>& draw) {
  const int onAPage = paper.formHeight == FormHeight::TwoUp ? 2 : 1;
  for (int n = 0; n < count; ++n) {
    if (n > 0 && n % onAPage == 0) ReportLine_Next();
    CardSheet sheet(paper, n % onAPage);
    draw(n, sheet);
  }
}

int CardSheet::place(int gradePlace) const {
  return teacherColumn() + across(1.17) + (gradePlace - FirstGradePlace) * across(0.24);
}

void CardSheet::nextLine() const { PrintJob.lineY = static_cast<int>(PrintJob.lineY + step()); }
bool CardSheet::hasRoom() const { return PrintJob.lineY <= bottom_ - step(); }

void CardSheet::drawByPlace(const TextsByPlace& texts, Face face) const {
  Text_SetFace(face);
  for (int n = FirstGradePlace; n <= LastGradePlace; ++n)
    if (texts[n].find_first_not_of(' ') != std::string::npos) ReportText_At(place(n), Align::Left, texts[n]);
  Text_SetFace(Plain);
}

void CardSheet::drawLine(const CardLine& line) const {
  const int gap = PrintJob.charWidth / 2;
  drawFitted(left_, teacherColumn() - left_ - gap, line.printedName());
  drawFitted(teacherColumn(), place(FirstGradePlace) - teacherColumn() - gap, line.teacher);
  drawByPlace(line.byPlace(), Plain);
  drawFitted(commentColumn() + gap, PrintJob.pageWidth - commentColumn() - gap, line.comment);
  nextLine();
}

bool CardSheet::drawGrids(std::span<const CardLine> lines, Headings headings, std::string_view advisor) const {
  const auto drawAdvisorOnce = [&] {
    drawFitted(advisorColumn(), PrintJob.pageWidth - advisorColumn(), std::exchange(advisor, {}));
  };
  if (lines.empty() && hasRoom()) {
    drawAdvisorOnce();
    nextLine();
  }
  for (const CardGrid grid : CardGrids) {
    const std::vector<const CardLine*> rows = linesOfGrid(lines, grid);
    if (rows.empty()) continue;
    if (!hasRoom()) return false;
    drawFitted(left_, teacherColumn() - left_, "Course", Bold);
    drawFitted(teacherColumn(), place(FirstGradePlace) - teacherColumn(), "Teacher", Bold);
    drawByPlace(headings(grid, lines), Bold);
    drawAdvisorOnce();
    drawRule(left_, PrintJob.pageWidth - 2, PrintJob.lineY + PrintJob.lineHeight, PenGray);
    PrintJob.lineY += static_cast<int>(1.1 * PrintJob.lineHeight);
    for (const CardLine* row : rows) {
      if (!hasRoom()) return false;
      drawLine(*row);
    }
  }
  return true;
}

void CardSheet::drawMessages(std::span<const std::string> messages) const {
  const int forAddress = paper_.formHeight == FormHeight::WithAddress ? down(0.5) : 0;
  const int foot = bottom_ - PrintJob.lineHeight / 3 - static_cast<int>(forAddress + 0.7 * PrintJob.lineHeight);
  const auto topOf = [&](std::size_t lines) { return static_cast<int>(foot - static_cast<double>(lines) * step()); };
  std::size_t shown = messages.size();
  while (shown > 0 && PrintJob.lineY > topOf(shown)) --shown;
  if (shown > 0) PrintJob.lineY = topOf(shown);
  const int column = left_ + across(0.7);
  for (const std::string& message : messages.first(shown)) {
    drawFitted(column, PrintJob.pageWidth - column, message);
    nextLine();
  }
}

void warnOfLostCourses(const CardPaper& paper, std::span<const FormOfStudent> forms,
                       const std::function<bool(int, CardSheet&)>& drawWhole) {
  const auto longest = std::ranges::max_element(forms, {}, lengthOf);
  if (longest == forms.end()) return;
  bool whole = true;
  const auto tryOut = [&](int, CardSheet& sheet) {
    whole &= drawWhole(static_cast<int>(longest - forms.begin()), sheet);
  };
  PrintJob_LayOut([&] { CardSheet::drawForms(paper, 2, tryOut); }, paper.setup());  // a page's lower form is shorter
  if (!whole)
    WarningBox("Not all courses fit on the form, for example those of " + longest->student +
               ".  Choose a greater form height to print them all.");
}

}  // namespace grades
