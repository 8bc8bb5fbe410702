#include "grades/progress_reports/progress_text.h"

#include <algorithm>

#include "platform/alerts.h"
#include "reports/file_layout.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace grades {
namespace {
constexpr const char* titles =
    "Student\tStudentID\tTerm\tSubject\tGrade\tTeacher\tAdvisor\tPresent Grade %\tLetter Grade\tAssignment "
    "Name\tWeight\t"
    "Pts Poss\tDate\tScore\tScore Percentage\tRounded Average\tAdditional Comments\tComments\r";
constexpr std::size_t openingLines = 4, beforePresentGrade = 16;

// Two columns from a report's second line: "Present Grade : 87.5% B+".
std::string presentGrade(std::string_view line) {
  const std::size_t percent = line.find('%', beforePresentGrade);
  if (percent == std::string_view::npos) return "\t \t";
  const std::size_t word = std::max(line.rfind(' ', percent) + 1, beforePresentGrade);
  const std::string_view letter = percent + 2 < line.size() ? line.substr(percent + 2, 2) : " ";
  return std::string(line.substr(word, percent + 1 - word)).append("\t").append(letter).append("\t");
}

std::string columnsOfLine(std::string_view line) {
  enum { Heading, Category, Name, Weight, Points, Date, Score, Percentage, Average };
  std::vector<std::string> fields = progressFields(line);
  if (fields.empty()) return std::string(line) + "\t";
  for (std::string& field : fields) field = Str_TrimTrailing(field);
  const auto has = [&](std::size_t field) { return field < fields.size(); };
  const auto isWord = [&](std::size_t field) { return has(field) && fields[field].size() > 1; };

  std::string row = isWord(Heading) ? fields[Heading] : "";
  for (const int field : {Category, Name})
    if (isWord(field)) row += fields[field] + "\t";
  if (has(Name) && !isWord(Category) && !isWord(Name)) row += "\t";
  for (const int field : {Weight, Points})
    if (has(field)) row += fields[field] + "\t";
  if (!has(Points)) return row;
  if (!has(Date)) return row + "\t\t\t\t";
  if (fields[Date].starts_with('*')) return row + "\t" + fields[Date] + "\t\t\t";  // a remark instead of the score
  if (has(Score)) fields[Score] = Str_TrimLeading(fields[Score]);
  for (const int field : {Date, Score, Percentage, Average})
    if (has(field)) row += fields[field] + "\t";
  return has(Percentage) && !has(Average) ? row + "\t" : row;
}

void addRows(std::string& file, const StudentSummaryRecord& student, const ProgressReport& report) {
  if (report.lines.size() <= openingLines) return;
  if (report.lines.size() > MostProgressLines)
    WarningBox("There were more than 500 lines for a student.  Progress_Reports - ExportBodyText()");
  std::string before, after = report.additionalComments + "\t";
  for (const std::string& column :
       {FormatStudentName_LastFirst(student), num(student.StudentID), report.term, report.course,
        GradeCodeText(student.Grade), report.teacher, progressTeacherName(student.Homeroom)})
    before += column + "\t";
  before += presentGrade(report.lines[1]);
  for (const std::string& comment : report.comments) after += "- " + comment + " ";
  for (std::size_t n = openingLines; n < std::min(report.lines.size(), MostProgressLines); ++n)
    if (report.lines[n].size() > 1)
      file.append(before).append(columnsOfLine(report.lines[n])).append(after).append("\r");
}
}  // namespace

void ExportProgressReports(std::span<const StudentProgressReports> students) {
  const std::optional<fs::path> path = AskOutputFile("Progress_Report_output", "Save Text file as:");
  if (!path) return;
  std::string file = titles;
  for (const StudentProgressReports& each : students)
    for (const ProgressReport& report : each.reports) addRows(file, each.student, report);
  WriteOutputFile(*path, file, ErrorCreatingTextFile);
}

}  // namespace grades
