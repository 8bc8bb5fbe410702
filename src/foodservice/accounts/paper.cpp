#include "foodservice/accounts/paper.h"

#include "foodservice/lunch_rows.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace foodservice {
namespace {
int linesHigh(double lines) { return static_cast<int>(lines * PrintJob.lineHeight); }

void drawStatement(IntRange rules, IntRange text) {
  ruleAt(rules.low, rules.high, 0.3);
  ruleAt(rules.low, rules.high, 0.5);
  ReportText_SetSize(80);
  Text_DrawInBox({text.low, PrintJob.lineY + linesHigh(1), text.high, PrintJob.lineY + linesHigh(StatementLines)},
                 NonDiscriminationStatement);
  ReportText_SetSize(0);
  down(StatementLines);
}

void goToFoot() { PrintJob.lineY = std::max(PrintJob.lineY, PrintJob.pageHeight - linesHigh(StatementLines)); }
}  // namespace

int column(double characters) { return PrintJob.leftMargin + static_cast<int>(characters * PrintJob.charWidth); }
int fromRight(double characters) { return PrintJob.pageWidth - static_cast<int>(characters * PrintJob.charWidth); }
int inches(double length) { return static_cast<int>(length * PrintJob.pixelsPerInchY); }
int fromPaperEdge(double length) { return PrintJob.pageRect.left + inches(length); }
int fromFormTop(double length) {
  constexpr double usualTopMargin = 0.53;
  return PrintJob.pageRect.top + inches(length + (Preferences.LabelTopMargin - 1) / 1000.0 - usualTopMargin);
}
void down(double lines) { PrintJob.lineY += linesHigh(lines); }
void textAt(int x, std::string_view text, Align align) { ReportText_At(x, align, text); }
void textWithin(int x, int right, std::string_view text) { textAt(x, Text_TruncateToWidth(right - x, text)); }

void ruleAt(int left, int right, double linesDown) {
  Pen_Move(left, PrintJob.lineY + linesHigh(linesDown));
  Pen_Line(right, PrintJob.lineY + linesHigh(linesDown));
}

std::string districtLine() {
  const std::string line = ReportHeaderLine();
  return Str_TrimTrailing(line.substr(0, line.size() - TodayDateText().size()));
}

void drawNoticeHead(const NoticeHead& head) {
  textAt(column(4), districtLine());
  textAt(fromRight(4), TodayDateText(), Align::Right);
  down(2);
  textAt(column(4), head.title);
  down(head.spacing);
  textAt(column(4), head.greeting);
  down(2);
  Text_DrawInBox({column(4), PrintJob.lineY, fromRight(4), PrintJob.lineY + linesHigh(head.messageLines)},
                 head.message);
  down(head.messageLines + head.spacing);
}

std::string greetingOf(const StudentSummaryRecord& student, bool adult) {
  return Fmt(adult ? "Dear %s %s" : "Dear parent or guardian of %s %s", student.FirstName.c_str(),
             student.LastName.c_str());
}

void drawStudentBalance(const StudentSummaryRecord& student, bool adult, std::int64_t cents) {
  textAt(column(4), "Balance: $ " + moneyText(cents));
  if (adult) return;
  textAt(PrintJob.pageWidth / 3, "Advisor: " + AdvisorText(student));
  textAt(PrintJob.pageWidth * 2 / 3, "Grade: " + GradeLevelText(student));
}

void PrintLunchUsdaStatement(int left) {
  drawStatement({left, fromRight(1)}, {fromPaperEdge(0.8), fromPaperEdge(7.5)});
}

void drawStatementAtFoot(int left) {
  goToFoot();
  PrintLunchUsdaStatement(left);
}

void drawStatementAtFoot(IntRange across) {
  goToFoot();
  drawStatement(across, across);
}

void drawAddressAndFoldMark(const ContactRecord& contact) {
  if (const int top = fromFormTop(10.05) - linesHigh(0.7); PrintJob.lineY <= top && contact.FamRefNum) {
    PrintJob.lineY = top;
    for (const std::string& line : {FormatContactName(contact), contact.Address.str(), FormatCityStateZip(contact)}) {
      textAt(fromPaperEdge(1.25), line);
      down(1);
    }
  }
  Pen_Move(fromRight(2), fromFormTop(7.37));
  Pen_Line(fromRight(0), fromFormTop(7.37));
}
}  // namespace foodservice
