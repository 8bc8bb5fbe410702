#include "grades/report_cards/card_text.h"

#include "reports/file_layout.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace grades {
namespace {
using Columns = std::vector<std::string>;

Columns headings(const CardRun& run) {
  Columns titles{"Stu ID",
                 "Student Name (L, F)",
                 "Grade Level",
                 "School Year",
                 Fmt("%s GPA", TermShortNames[run.options.term()]),
                 "Grad Credit",
                 "Cum GPA",
                 "Yr GPA"};
  if (District_ShowsAttendance()) {
    for (const AttendanceSpan& span : run.spans)
      titles.insert(titles.end(), {span.heading + " Abs", span.heading + " Tdy"});
    titles.insert(titles.end(), {"Tot Abs", "Tot Tdy"});
  }
  titles.insert(titles.end(), {"Course", "Teacher", "Recent Course Comment", "Term", "Letter Grade"});
  return titles;
}

Columns columnsOfStudent(const Card& card) {
  const StudentSummaryRecord& student = *card.student.summary;
  Columns columns{num(student.StudentID), FormatStudentName_LastFirst(student), GradeCodeText(student.Grade),
                  Fmt("%d-%d", CurrentSchoolYear, CurrentSchoolYear + 1)};
  for (const CardFigure* figure : card.figures.inOrder()) columns.push_back(figure->text(0));
  if (District_ShowsAttendance())
    for (const CardAttendance& period : card.figures.attendance)
      columns.insert(columns.end(), {period.isCounted ? Fmt("%.1f", period.absent) : "",
                                     period.isCounted ? Fmt("%G", period.tardies) : ""});
  return columns;
}

void addLines(FileWriter& file, const Card& card) {
  Columns columns = columnsOfStudent(card);
  const std::size_t ofStudent = columns.size();
  for (const CardGrid grid : CardGrids)
    for (const CardLine* line : linesOfGrid(card.lines, grid))
      for (const CardGrade& grade : line->grades) {
        columns.resize(ofStudent);
        columns.insert(columns.end(), {line->storedName(), line->teacher, line->comment,
                                       grade.period == Term::None ? "EX" : TermShortNames[grade.period], grade.name});
        file.add(columns);
      }
}
}  // namespace

bool WriteReportCardRunText(const CardRun& run) {
  const std::optional<fs::path> path = AskOutputFile("Report_Card", "Save Text file as:");
  if (!path) return false;
  FileWriter file(Join::Tab, "\r");
  file.add(headings(run));
  for (const Card& card : run.cards) addLines(file, card);
  return file.save(*path, IoErrorCreatingTextFile);
}

}  // namespace grades
