#include "state/minnesota/graduation/progress/progress_files.h"

#include "reports/file_layout.h"
#include "session/session.h"
#include "state/minnesota/graduation/progress/high_standards_pages.h"
#include "state/minnesota/graduation/progress/legend.h"
#include "state/minnesota/graduation/student_page.h"
#include "students/student_values.h"

namespace graduation {
namespace {
using Texts = std::initializer_list<std::string_view>;

// The pieces of the page are written in a shorthand: {1} and {2} begin a font of that size, {/} ends it, and each {} is
// the next value, escaped.
class Html {
 public:
  void add(std::string_view piece, Texts values = {}) {
    auto value = values.begin();
    for (std::size_t open; (open = piece.find('{')) != piece.npos; piece.remove_prefix(piece.find('}', open) + 1)) {
      text += piece.substr(0, open);
      switch (const char what = piece[open + 1]) {
        case '}': Html_Append(text, *value++); break;
        case '/': text += "</font>"; break;
        default: text += Fmt("<font face='Arial, Helvetica, sans-serif' size='%c'>", what);
      }
    }
    text += piece;
  }

  std::string text;
};

void addHead(Html& html, const StudentProgress& progress) {
  html.add(
      "<BR><BR><body bgcolor=\"white\"><table border='0' cellpadding='0' cellspacing='2' width='100%'>\r"
      "<tr>\r<td width='50%'><div align='left'>{2}<b>{}</b>{/}</div></td>\r"
      "<td width='50%'><div align='right'><b>{2}{}{/}</b></div></td>\r</tr>\r"
      "<tr>\r<td width='50%'></td>\r<td width='50%'><div align='right'>{2}{}{/}</div></td>\r</tr>\r</table><p>\r"
      "<table border='0' cellpadding='0' cellspacing='2' width='80%'>\r"
      "<tr>\r<td width='50%'>{2}Student Name: <b>{}</b>{/}</td>\r"
      "<td width='50%'><div align='right'>\r{2}Graduation Standard Year: ",
      {ProgressReportTitle, DistrictNameText, BuildingNameText, FormatStudentName_Full(progress.student)});
  if (progress.year) html.add("<b>{}</b>", {std::to_string(progress.year)});
  html.add(
      "{/}</div></td>\r</tr>\r"
      "<tr>\r<td width='50%'>\r<div align='left'>{2}State Reporting Number: <b>{}</b>{/}</div></td>\r"
      "<td width='50%'>\r<div align='right'>{2}Reporting District & Type: "
      "<b>{}</b>{/}</div></td>\r</tr>\r</table>\r<br>\r",
      {progress.student.MarssAlternateID, page::DistrictAndType()});
}

void addResultHeadings(Html& html, int level) {
  html.add(
      "<center><table border='0' cellpadding='0' cellspacing='2' width='100%'>\r<tr>\r"
      "<td width='50%'><b>{2}HIGH STANDARDS{/}</b></td>\r"
      "<td width='50%'><div align='right'><b>{2}Level: {}{/}</b></div></td>\r</tr></table>\r</center>"
      "<table border='0' cellpadding='0' cellspacing='2' width='100%'>\r<tr>\r"
      "<td width='15%'>{1}<b><center>Content Standards</center></b>{/}</td>\r"
      "<td width='10%'>{1}<b><center>Standard</center></b>{/}</td>\r"
      "<td width='10%'>{1}<b><center>Met Tech</center></b>{/}</td>\r"
      "<td width='10%'></td>"
      "<td width='10%'>{1}<b><center>Date</center></b>{/}</td>\r"
      "</tr><tr>\r"
      "<td width='15%'>{1}<b><center>Number/Name</center></b>{/}</td>\r"
      "<td width='10%'>{1}<b><center>Status</center></b>{/}</td>\r"
      "<td width='10%'>{1}<b><center>Req'ment</center></b>{/}</td>\r"
      "<td width='10%'>{1}<b><center>Result</center></b>{/}</td>\r"
      "<td width='10%'>{1}<b><center>Completed</center></b>{/}</td>\r"
      "<td width='15%'>{1}<b><center>Comment</center></b>{/}</td>\r"
      "<td width='15%'>{1}<b>Course</b>{/}</td>\r"
      "<td width='15%'>{1}<b>Teacher</b>{/}</td>\r"
      "</tr></table>\r<hr noshade><hr noshade>\r",
      {LevelName(level)});
}

std::string titleAfterBlank(const StandardNumber& standard) {
  const std::string title = LookupContentStandardTitle(standard);
  return title.empty() ? "" : " " + title;
}

void addResults(Html& html, HighSpan rows) {
  for (int area = -1; const StandardsHighRow& row : rows) {
    const int before = std::exchange(area, LearningAreaOf(row.HighStandardNum));
    if (area != before)
      html.add(
          "</tr></table>\r<br><br>\r<table border='0' cellpadding='0' cellspacing='0' width='100%'>\r<tr>\r"
          "<td>{2}<b>{}</b>{/}</td>\r",
          {LearningAreaName(area)});
    html.add("<tr>\r<td width='15%'>{1}{}{}{/}</td>\r", {row.HighStandardNum, titleAfterBlank(row.HighStandardNum)});
    for (const char flag : {row.Status, row.TechRequirement})
      html.add("<td width='10%'>{1}<center>{}</center>{/}</td>\r", {letter(flag, ' ')});
    html.add("<td width='10%'><center>{1}{}{/}</center></td>\r<td width='10%'>{1}", {HighResultText(row.Result)});
    if (row.TestDate) html.add("<center>{}</center>", {Date_ToText(row.TestDate, true)});
    html.add("{/}</td>\r");
    for (const std::string_view text : Texts{row.Comment, row.CourseName, row.Teacher})
      html.add("<td width='15%'>{1}{}{/}</td>\r", {text});
    html.add("</tr>\r");
  }
  html.add("</tr></table>");
}

void addNeeded(Html& html, const std::vector<NeededStandards>& lines, const ProgressRun& run) {
  html.add(
      "<br><br>{2}<b>NEEDED STANDARDS</b><br>{/}{1}Content Standards<br>{/}"
      "<table border='0' cellspacing='0' cellpadding='0' width='100%'><tr><td width='40%'>{1}Number/Name{/}</td>"
      "<td><div align='left'>{1}Courses offering the standard{/}</div></td></tr></table><hr noshade><hr "
      "noshade><br><br>");
  for (int area = -1; const NeededStandards& line : lines) {
    const int before = std::exchange(area, LearningAreaOf(line.standards.front()));
    if (area != before)
      html.add(
          "\r</tr></table>\r<br><br><table border='0' cellpadding='0' cellspacing='0' width='100%'>\r<tr>\r"
          "<td>{2}<b>{}</b>{/}</td>\r",
          {LearningAreaName(area)});
    html.add("</tr>\r<tr>\r<td><i>{1}{}{/}</i></td>\r</tr>", {line.heading});
    for (const StandardNumber& standard : line.standards) {
      std::string courses;
      for (const std::string& course : run.coursesOffering(standard)) Str_AppendTo(courses, ",  ", course);
      html.add("\r<tr>\r<td width='40%'>{1}{} {}{/}</td>\r<td width ='60%'><div align='left'>{1}{}{/}</div></td>\r",
               {standard, LookupContentStandardTitle(standard), courses});
    }
  }
  html.add("</tr></table>");
}

std::string legendTables() {
  Html html;
  const auto cells = [&](Texts meanings) {
    for (const std::string_view meaning : meanings) html.add("<td>{1}" + std::string(meaning) + "{/}</td>\r");
  };
  const auto table = [&](std::string_view firstCell, Texts meanings) {
    html.add("<table border='1' cellpadding='1' cellspacing='0' width='100%'>\r<tr>\r<td width='5%'>");
    html.add(firstCell);
    cells(meanings);
    html.add("</tr></table>");
  };
  html.add("<br><br><hr noshade><table border='1' cellpadding='1' cellspacing='0' width='100%'>\r<tr>");
  for (const char* text : {"Standard Status:", "R=Required", "E=Elective", "Y=Met Technology Requirement"})
    html.add("<td width='25%'>{1}{}{/}</td>\r", {text});
  html.add("</tr>\r</table>\r");
  table("{1}Result:{/}</td>",
        {"0=Incomplete", "1=Emerging", "2=Novice", "3=Proficient", "4=Exemplary", "EQD=Equivalent District"});
  table("</td>\r", {"EQR=Equivalent Rigorous Course", "EQU=Equivalent with Comments",
                    "EQP=Equivalent Post-Secondary Enrollment Option", "IND=Individual",
                    "LEP=Limited English Proficient", "EXT=Exempt"});
  table("</td>\r", {"ATT=Attempted", "HHW=Hold Harmless Waiver", "COM=Complete*", "INC=Incomplete*", "WAV=Waiver*"});
  table("</td>", {legend::PassedPackage});
  html.add("\r<table border='0' cellpadding='0' cellspacing='0' width='100%'>\r<tr>\r<td width='5%'></td>");
  cells({legend::PackageNote});
  html.add("</tr><tr>\r<td width='5%'></td>");
  cells({legend::AsteriskNote});
  html.add("</tr></table>\r");
  return html.text;
}
}  // namespace

void HSProgress_WriteHtmlFile(const ProgressRun& run, Repeated repeated) {
  const auto path = AskOutputFile("HS_Progress.html", "Save Text file as:");
  if (!path) return;
  const std::string legend = legendTables();
  Html html;
  for (const StudentSummaryRecord* student : run.students()) {
    const StudentProgress progress = run.of(*student, repeated);
    addHead(html, progress);
    addResultHeadings(html, run.level());
    addResults(html, progress.results);
    addNeeded(html, progress.needed, run);
    html.text += legend;
  }
  WriteOutputFile(*path, html.text, "I/O Error.  Error creating HTML file.");
}

void HSProgress_WriteTextFile(const ProgressRun& run) {
  const auto path = AskOutputFile("HS_Progress.txt", "Save Text file as:");
  if (!path) return;
  FileWriter file(Join::TabAfterEach, "\r");
  for (const StudentSummaryRecord* student : run.students())
    for (const StandardsHighRow& row : run.of(*student, Repeated::Hidden).results)
      file.add({student->FirstName.str() + " " + student->LastName.str(), GradeCodeText(student->Grade),
                LearningAreaName(LearningAreaOf(row.HighStandardNum)), row.HighStandardNum.str(),
                titleAfterBlank(row.HighStandardNum), letter(row.Status, ' '), letter(row.TechRequirement, ' '),
                HighResultText(row.Result), Date_ToText(row.TestDate, true), row.CourseName.str(), row.Teacher.str()});
  file.save(*path, IoErrorCreatingTextFile);
}
}  // namespace graduation
