#include "state/minnesota/change_notice/notice_page.h"

#include "platform/draw.h"
#include "platform/print.h"
#include "reports/file_layout.h"
#include "session/student_index.h"

namespace marss {
namespace {
// Positions are in inches from the paper's left edge.
constexpr double margin = 0.8, numberAt = 2.6, birthAt = 4.02, gradeAt = 4.98, aidAt = 5.65, startAt = 6.15, yearAt = 7;
constexpr double testNameAt = 4, testDateAt = 5.1, scoreAt = 6.2, resultAt = 7.1;
constexpr int testRows = 4;

int across(double inches, int chars = 0) {
  return PrintJob.pageRect.left + static_cast<int>(inches * PrintJob.pixelsPerInchX) + chars * PrintJob.charWidth;
}
int below(double lines) { return PrintJob.lineY + static_cast<int>(lines * PrintJob.lineHeight); }
void down(double lines = 1) { PrintJob.lineY = below(lines); }

struct Text {
  double at;
  std::string_view text;
};
void write(std::initializer_list<Text> texts, Face face = Plain) {
  Text_SetFace(face);
  for (const auto& [at, text] : texts) ReportText_At(across(at), Align::Left, text);
  Text_SetFace(Plain);
}
void writeLine(std::initializer_list<Text> texts, Face face = Plain) {
  write(texts, face);
  down();
}

void title(std::string_view text) {
  Text_SetFace(Bold);
  ReportText_At(PrintJob.pageWidth / 2, Align::Center, text);
  Text_SetFace(Plain);
  down();
}

void checkBox(int left) {
  const int top = below(0.2);
  Rect_Frame({left, top, left + PrintJob.charWidth, top + PrintJob.charWidth});
}

void rule(int from, int to, double linesDown = 0) {
  Pen_Move(from, below(linesDown + 1));
  Pen_Line(to, below(linesDown + 1));
}
void doubleRule(int from, int to) {
  rule(from, to);
  rule(from, to, 0.2);
}

void printTitles(const ChangeNotice& notice) {
  down();
  if (notice.isEmailed) writeLine({{margin, "Emailed: " + Date_ToText(Date_Now())}});
  title("NOTIFICATION OF CHANGE IN STUDENT ENROLLMENT");
  title("REQUEST FOR STATE REPORTING NUMBER AND");
  title("GRADUATION BASIC STANDARDS INFORMATION");
  down();
  writeLine({{margin, "Method of Transmittal"}, {4.7, "Date of Transmittal"}, {6.25, "Number of Pages"}}, Underline);
  for (const double at : {margin, 1.7, 2.3}) checkBox(across(at));
  writeLine({{0.95, "MAIL *"}, {1.85, "FAX"}, {2.45, "OTHER ___________________"}});
  writeLine({{margin, "*Please provide address for the Transfer District when checked"}});
  down(2);
}

void printRouting(std::string_view label) {
  ReportText_At(across(margin, 1), Align::Left, label);
  checkBox(across(margin, 2) + Text_PixelWidth("From:"));
}

void PrintDistrictBlock(const MarssContactRecord& contact) {
  write({{margin, "Fax Routing**"}});
  writeLine({{1.7, "MARSS Contact Person"}, {4.7, "District Name"}}, Underline);
  writeLine({{1.7, contact.ContactName}, {4.7, contact.DistrictName}});
  printRouting("To:");
  writeLine({{1.7, "District Number"}, {2.9, "District Type"}, {4.2, "Telephone Number"}, {6.3, "FAX Number"}},
            Underline);
  printRouting("From:");
  writeLine({{1.7, contact.DistrictNumber}, {2.9, contact.Type}, {4.2, contact.Phone}, {6.3, contact.Fax}});
}

void printDistricts(const ChangeNotice& notice) {
  const MarssContactRecord& transfer = notice.transfer;
  title("PRIOR DISTRICT INFORMATION");
  PrintDistrictBlock(notice.prior);
  down();
  title("TRANSFER DISTRICT INFORMATION");
  PrintDistrictBlock(transfer);
  writeLine({{margin, "Address"}, {4.5, "City"}, {6.25, "State"}, {6.75, "Zip Code"}}, Underline);
  writeLine({{margin, transfer.Address}, {4.5, transfer.City}, {6.25, transfer.State}, {6.75, transfer.Zip}});
  down();
  writeLine({{margin, "** FAX Routing:   PLEASE CHECK THE APPROPRIATE BOXES."}}, Bold);
  down(2);
  Text_DrawInBox({across(margin), below(0), across(yearAt, 9), below(5)}, NoticeRequest);
  down(5);
}

void printStudent(const ChangeNotice& notice) {
  writeLine({{numberAt, "STATE"}, {gradeAt, "STUDENT"}, {aidAt, "STATE"}, {startAt, "STATUS"}, {yearAt, "GRADUATION"}});
  writeLine({{margin, "STUDENT NAME"},
             {numberAt, "REPORTING"},
             {gradeAt, "GRADE"},
             {aidAt, "AID"},
             {startAt, "START"},
             {yearAt, "STANDARDS"}});
  write({{margin, "(Last, First, Middle)"},
         {numberAt, "NUMBER"},
         {birthAt, "BIRTH DATE"},
         {gradeAt, "LEVEL"},
         {aidAt, "CODE"},
         {startAt, "DATE"},
         {yearAt, "YEAR"}});
  doubleRule(across(margin), across(yearAt, 11));
  down(2);
  write({{margin, notice.name}});
  if (Text_PixelWidth(notice.name) > across(numberAt) - across(margin)) down(1.5);
  ReportText_At(across(gradeAt, 1), Align::Left, GradeCodeText(notice.student.Grade));
  ReportText_At(across(yearAt, 1), Align::Left, notice.graduationYear);
  writeLine({{numberAt, notice.stateNumber},
             {birthAt, notice.birthDate},
             {aidAt, notice.aidCode},
             {startAt, notice.startDate}});
  rule(across(margin), across(yearAt, 11));
  down(3);
}

void PrintNotifyChangeAssessments(const ChangeNotice& notice) {
  const int right = across(resultAt, 3) + Text_PixelWidth("LEVEL");
  writeLine({{numberAt, "SUBJECT"},
             {testNameAt, "TEST NAME"},
             {testDateAt, "TEST"},
             {scoreAt, "TEST"},
             {resultAt, "RESULT /"}});
  write({{numberAt, "(R, M, W)"},
         {testNameAt, "& VERSION"},
         {testDateAt, "DATE"},
         {scoreAt, "SCORE"},
         {resultAt, "LEVEL"}});
  doubleRule(across(numberAt), right);
  for (int row = 1; row <= testRows; ++row) rule(across(numberAt), right, 2 * row + 0.3);
  Text_DrawInBox({across(margin, 1), below(1.7), across(numberAt, -1), below(9.7)},
                 "GRADUATION ASSESSMENTS DATA ARE REQUIRED FOR ALL STUDENTS WITH A GRADUATION STANDARD YEAR OF 2000 OR "
                 "GREATER");
  const std::vector<NoticeTest> tests =
      notice.isReceiving ? std::vector(testRows, NoticeTest{.score = "_ _ _ . _"}) : notice.tests;
  for (const NoticeTest& test : tests) {
    down(2);
    ReportPage_Need(1);
    ReportText_At(across(numberAt, 1), Align::Left, test.subject);
    write({{testNameAt, Text_TruncateToWidth(across(testDateAt) - across(testNameAt), test.name)},
           {testDateAt, test.date},
           {resultAt, test.result}});
    ReportText_At(across(scoreAt, notice.isReceiving ? 6 : 4), Align::Right, test.score);
  }
  down(5 + 2 * std::max(0, testRows - static_cast<int>(tests.size())));
  ReportPage_Need(1);
  write({{margin, "Additional Transmittal Information:"}}, Underline);
}

void NotifyChangePage(const ChangeNotice& notice) {
  printTitles(notice);
  printDistricts(notice);
  printStudent(notice);
  PrintNotifyChangeAssessments(notice);
}
}  // namespace

void PrintNotifyChangeForm(const ChangeNotice& notice) {
  const Printed chosen =
      PrintJob_Preview([&] { NotifyChangePage(notice); }, {.htmlFile = true, .title = "Notification of Change"});
  if (chosen != Printed::HtmlFile) return;
  if (const auto path = AskOutputFile("Notify_Change_form.html", "Save HTML file as:"))
    WriteOutputFile(*path, BuildNotifyChangeHtml(notice), "Error creating HTML file.");
}
}  // namespace marss
