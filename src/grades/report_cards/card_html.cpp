#include "grades/report_cards/card_html.h"

#include "grades/report_cards/card_messages.h"
#include "reports/file_layout.h"
#include "session/admin_info.h"
#include "session/district_rules.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace grades {
namespace {
// The markup around a text. The font opens after `cell` and closes before `end`.
struct Markup {
  const char *cell, *end;
  bool underlined = false;
};
constexpr const char* font = "<font face='Arial, Helvetica, sans-serif' size='2'>";
constexpr const char* table = "<table border=\"0\" cellpadding=\"0\" cellspacing=\"0\" width=\"100%\">\r<tr>\r";
constexpr const char* nextRow = "</tr>\r<tr>\r";
constexpr Markup plainCell{"<td>", "</td>\r"}, figureCell{"<td width=\"10%\"><center>", "</center></td>\r"};

class Page {
 public:
  Page(std::string& html, const CardRun& run, const Card& card)
      : html_(html), run_(run), card_(card), student_(*card.student.summary) {}

  void write() {
    opening();
    periodsRow();
    nameRow();
    figuresRow();
    if (District_ShowsCounselor()) put({"", ""}, CounselorLine(student_));
    html_ += "<BR>";
    courses();
    messages();
    html_ += "\t</body>\r</font></html>\r";
  }

 private:
  void put(const Markup& markup, std::string_view text) {
    html_.append(markup.cell).append(font).append(markup.underlined ? "<u>" : "");
    Html_Append(html_, text);
    html_.append(markup.underlined ? "</u>" : "").append("</font>").append(markup.end);
  }

  void opening() {
    html_ +=
        "<html>\r\t<title>Report Card</title>\r\t<body bgcolor=\"white\">\r\t\t<center>\r\t\t\t<font size=\"5\">\r"
        "\t\t\t<table cellpadding=\"0\" cellspacing=\"0\" width=\"100%\">\r<tr>\r\t\t\t\t<td width=\"162\">";
    Html_Append(html_, Fmt("%-30s", DistrictNameText.c_str()));
    html_ += "</td>\r\t\t\t\t<td><div align=\"right\">" + CardDateText() + "</div></td>\r\t</tr>\r</table>\r";
  }

  void periodsRow() {
    constexpr int cellsBefore = 7;
    constexpr Markup heading{"\t\t\t\t<td width=\"5%\"><center>", "</center></td>\r"};
    html_.append("\t").append(table);
    for (int n = 0; n < cellsBefore; ++n) put({"\t\t\t\t<td>", "</td>\r"}, "");
    for (const AttendanceSpan& span : run_.spans) put(heading, span.heading);
    put(heading, "Tot");
    html_.append("\t").append(nextRow);
  }

  void attendance(const Markup& label, const char* name, double CardAttendance::*figure, const char* format,
                  const char* cellEnd) {
    put(label, name);
    for (const CardAttendance& period : card_.figures.attendance)
      put({"<td width=\"5%\"><center>", cellEnd}, Fmt(format, period.*figure));
  }

  void nameRow() {
    put({"\t\t<td><b>", "</b></td>\r"}, FormatStudentName_Full(student_));
    put({"\t\t<td>", "</td>\r"}, Fmt("%9d", student_.StudentID));
    for (const CardFigure* figure : card_.figures.inOrder())
      put({figureCell.cell, figureCell.end, !figure->heading.empty()}, figure->heading);
    attendance({"<td width=\"10%\">", "</td>\r", !split_}, split_ ? "Abs Un" : "Absent",
               split_ ? &CardAttendance::unexcused : &CardAttendance::absent, "%4.1f", "</center></td>\r");
    html_ += nextRow;
  }

  void figuresRow() {
    put(plainCell, "Report Card");
    put({"<td width=\"10%\">", "</td>\r"}, "Grade " + GradeLevelText(student_));
    for (const CardFigure* figure : card_.figures.inOrder()) put(figureCell, figure->text());
    if (split_)
      attendance({"<td width=\"10%\">", "</td>"}, "Abs Ex", &CardAttendance::excused, "%4.1f", "</center></td>");
    attendance({"<td width=\"10%\">", "</td>", true}, "Tardy", &CardAttendance::tardies, "%4G", "</center></td>");
    html_ += "</tr></table><BR>";
  }

  void headingsRow(CardGrid grid) {
    constexpr int beforeSecondSemester = 7, beforeYear = 12;  // places without a grade
    const TextsByPlace headings = cardHeadings(grid, card_.lines);
    html_ += grid == CardGrid::Quarters ? "<td></td><td></td><td></td>" : "<td></td>\r<td></td>\r";
    for (int place = FirstGradePlace; place <= LastGradePlace; ++place) {
      if (grid == CardGrid::Trimesters)
        put(plainCell, headings[place].empty() ? " " : headings[place]);
      else if (grid == CardGrid::SixWeekSemesters && place == beforeYear)
        html_ += "<td></td>\r";
      else if (grid == CardGrid::SixWeekSemesters)
        put(plainCell, headings[place]);
      else if (place == beforeSecondSemester || place == beforeYear)
        html_ += "<td width='2%'></td>";
      else if (place != FirstGradePlace)
        put({"<td><u>", "</u></td>\r"}, headings[place]);
    }
  }

  void homeroomCell() {
    html_ += "<td width='18%'>";
    if (student_.Homeroom != 0) put({"", ""}, HomeroomLine(student_));
    html_ += "</td>";
  }

  void courseRow(const CardLine& line) {
    html_ += nextRow;
    put({"<td width='20%'>", "</td>\r"}, line.storedName());
    put({"<td width='18%'>", "</td>\r"}, line.teacher);
    const TextsByPlace grades = line.byPlace();
    for (int place = FirstGradePlace; place <= LastGradePlace; ++place)
      put(plainCell, grades[place].empty() ? "  " : grades[place]);
    put(plainCell, line.comment + "\r");
  }

  void courses() {
    bool homeroomDue = true;
    for (const CardGrid grid : CardGrids) {
      const std::vector<const CardLine*> lines = linesOfGrid(card_.lines, grid);
      if (lines.empty()) continue;
      html_.append("<hr>").append(table);
      headingsRow(grid);
      if (std::exchange(homeroomDue, false)) homeroomCell();
      for (const CardLine* line : lines) courseRow(*line);
      html_ += "</tr>\r</table>\r\r";
    }
    if (!homeroomDue) return;
    homeroomCell();
    html_ += nextRow;
  }

  void messages() {
    const std::vector<std::string> lines = MessagesForGrade(run_.options.messages, student_.Grade);
    html_.append("<br><br><center>").append(font);
    if (!lines.empty()) Html_Append(html_, lines.front());
    if (lines.size() == 2)
      Html_Append(html_ += "<br>", lines.back());
    else if (run_.options.messages.forEveryone.IsPrintMessage)
      html_ += "<BR>";
    html_ += "</font></center>\r<hr noshade><BR><BR><BR><BR>\r\r";
  }

  std::string& html_;
  const CardRun& run_;
  const Card& card_;
  const StudentSummaryRecord& student_;
  const bool split_ = CurrentAdminInfo->ReportCardFormatOptions.SplitAttendance;
};
}  // namespace

bool WriteReportCardRunHtml(const CardRun& run) {
  const std::optional<fs::path> path = AskOutputFile("Report_Card.html", "Save HTML file as:");
  if (!path) return false;
  std::string html;
  for (const Card& card : run.cards) Page(html, run, card).write();
  return WriteOutputFile(*path, html, "I/O Error.  Error creating HTML file.");
}

}  // namespace grades
