#include "discipline/reports/student_report_files.h"

#include "reports/file_layout.h"
#include "session/session.h"
#include "students/contact_kinds.h"
#include "students/student_values.h"

namespace discipline {
namespace {
using Student = StudentReport::Student;

struct TextLine {
  const Student& student;
  const ContactRecord* contact;  // none: the student has none
  const DisciplineRec& record;
  int number;
};

std::vector<ListColumn<TextLine>> textColumns(const StudentReport& report) {
  using L = const TextLine&;
  const DisciplineCodeTables& codes = report.codes;
  // clang-format off
  std::vector<ListColumn<TextLine>> columns{
      {"Stu ID",           0, {}, [](L l) { return std::to_string(l.student.summary.StudentID); }},
      {"Name",             0, {}, [](L l) { return FormatStudentName_LastFirst(l.student.summary); }},
      {"Grade",            0, {}, [](L l) { return l.student.gradeText; }},
      {"Primary Contact",  0, {}, [](L l) { return l.contact ? FormatContactName(*l.contact) : ""; }},
      {"Address",          0, {}, [](L l) { return l.contact ? l.contact->Address.str() : ""; }},
      {"City, State  Zip", 0, {}, [](L l) { return l.contact ? FormatCityStateZip(*l.contact) : ""; }},
      {"Phone",            0, {}, [](L l) { return l.contact ? GetContactPhoneOfKind(*l.contact, HomePhone) : ""; }},
      {"Included",         0, {}, [&](L) { return report.period.isAll() ? "All" : report.period.daysText(); }},
      {"#",                0, {}, [](L l) { return Fmt("%3d", l.number); }},
      {"Date",             0, {}, [](L l) { return Date_ToText(l.record.DateAndTime); }},
      {"Time",             0, {}, [](L l) { return Time_ToText(l.record.DateAndTime); }},
      {"Violation",        0, {}, [&](L l) { return codes.violations[l.record.ViolationCode].str(); }},
      {"Consequence1",     0, {}, [&](L l) { return codes.consequences[l.record.ConsequenceCode1].str(); }},
      {"Consequence2",     0, {}, [&](L l) { return codes.consequences[l.record.ConsequenceCode2].str(); }},
      {"Location",         0, {}, [](L l) { return l.record.Locations.str(); }},
      {"Referring Person", 0, {}, [](L l) { return l.record.ReportingPerson.str(); }}};
  // clang-format on
  if (report.comments) {
    columns.push_back({"Comment1", 0, {}, [](L l) { return l.record.Comment1; }});
    columns.push_back({"Comment2", 0, {}, [](L l) { return l.record.Comment2; }});
  }
  return columns;
}

std::string table(int width = 100) {
  return Fmt("<table border=\"0\" cellpadding=\"0\" cellspacing=\"2\" width=\"%d%%\"><tr>", width);
}

std::string escaped(std::string_view text) {
  std::string html;
  Html_Append(html, text);
  return html;
}

std::string cell(int width, std::string_view text, const char* align = "Left") {
  return Fmt("\t<td width=\"%d%%\"><div align=\"%s\">", width, align) + escaped(text) + "</div></td>\r";
}

constexpr const char *endTable = "</tr></table>\r", *nextRow = "</tr>\r<tr>\r", *rule = "\r<hr width=\"100%\">\r";

std::string headHtml(const DisciplinePeriod& period) {
  const std::string year = Fmt("%d-%d  %s", CurrentSchoolYear, CurrentSchoolYear + 1, TodayDateText().c_str());
  std::string html = "<html><head><title>Discipline Student Report</title></head><body bgcolor=\"white\">";
  html += "\r" + table(95) + "\t<td width=\"23%\">" + escaped(Fmt("%-30s", DistrictNameText.c_str())) + "</td>\r";
  html += cell(23, Fmt("%-25s", BuildingNameText.c_str()), "left") + cell(23, year, "right");
  html += cell(23, "Discipline Student Report", "right") + endTable + "<BR>" + table() + "\r";
  if (period.isAll()) return html + cell(3, period.includedText("Violations")) + endTable + "<br>\r";
  return html + cell(3, "Included: " + period.daysText()) + "\r</tr></table>\r<br>";
}

std::string studentHtml(const Student& student) {
  std::string html = rule + ("<BR>\r" + table()) + "\r";
  html += cell(20, Fmt("Stu ID #: %d", student.summary.StudentID));
  html += cell(34, "Name: " + FormatStudentName_LastFirst(student.summary) + "\t");
  html += cell(10, "Grade: " + student.gradeText + "\t") + cell(18, "") + cell(18, "") + endTable;
  for (const ContactRecord& contact : student.contacts) {
    html += "\r" + table() + "\r\t<td width=\"20%\"></td>\r";
    html += "\t<td width=\"34%\">\rContact: " + escaped(FormatContactName(contact)) + "\t\t</td>\r";
    html += "\t<td width=\"46%\">\rPhone: " + escaped(GetContactPhoneOfKind(contact, HomePhone)) + "\t\t</td>\r";
    html += endTable;
  }
  return html + "<br>\r";
}

std::string recordHtml(const DisciplineRec& record, int number, const DisciplineCodeTables& codes) {
  std::string html = table() + "\r" + cell(15, Fmt("Violation # %3d", number));
  html += cell(15, " Date: " + Date_ToText(record.DateAndTime) + "\t");
  html += cell(20, "Time: " + Time_ToText(record.DateAndTime));
  html += cell(50, "Violation: " + codes.violations[record.ViolationCode].str()) + endTable;
  html += table() + "\r" + cell(50, "Location: " + record.Locations.str());
  html += cell(50, "Consequence 1: " + codes.consequences[record.ConsequenceCode1].str()) + nextRow;
  html += cell(50, "Reporting Person: " + record.ReportingPerson.str());
  return html + cell(50, "Consequence 2: " + codes.consequences[record.ConsequenceCode2].str()) + endTable;
}

std::string commentsHtml(const DisciplineRec& record) {
  std::string rows;
  if (!record.Comment1.empty()) rows = cell(100, "Comment1: " + record.Comment1);
  if (!record.Comment2.empty()) Str_AppendTo(rows, nextRow, cell(100, "Comment2: " + record.Comment2));
  return rows.empty() ? "<br><br>" : table() + "\r" + rows + endTable + "<br>";
}
}  // namespace

void ExportDisciplineStudentText(const StudentReport& report) {
  std::vector<TextLine> lines;
  for (const Student& student : report.students)
    for (int number = 0; const DisciplineRec& record : student.records) {
      ++number;
      if (student.contacts.empty()) lines.push_back({student, nullptr, record, number});
      for (const ContactRecord& contact : student.contacts) lines.push_back({student, &contact, record, number});
    }
  WriteTextFile(textColumns(report), lines, "Discipline Student Report", "\r", IoErrorCreatingTextFile);
}

void ExportDisciplineStudentHtml(const StudentReport& report) {
  const std::optional<fs::path> file = AskOutputFile("Discipline_StudentRpt.html", "Save HTML file as:");
  if (!file) return;
  std::string html = headHtml(report.period);
  for (const Student& student : report.students) {
    html += studentHtml(student);
    for (int number = 1; const DisciplineRec& record : student.records) {
      html += recordHtml(record, number++, report.codes);
      if (report.comments) html += commentsHtml(record);
    }
  }
  WriteOutputFile(*file, html + rule, "I/O Error.  Error creating HTML file.");
}
}  // namespace discipline
