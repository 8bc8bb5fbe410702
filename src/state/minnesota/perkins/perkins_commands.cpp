#include "state/minnesota/perkins/perkins_commands.h"

#include "grades/vocabulary/grade_values.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/course_table.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "state/minnesota/marss_values.h"
#include "state/minnesota/perkins/perkins_entries.h"
#include "students/student_values.h"

namespace perkins {
namespace {
using enum Align;

struct Column : ListColumn<Entry> {
  Face face = Plain;  // what is in italics is not in the file
};

std::string gradeOf(const Entry& entry) { return MayRead(Right::Grades) ? GradeValueOf(entry.grade).Name.str() : ""; }

std::vector<Column> reportColumns() {
  return {
      {{"Student\nName", 21, Left, [](auto& entry) { return FormatStudentName_LastFirst(*entry.summary); }}, Italic},
      {{"Grade\nLevel", 5, Center, [](auto& entry) { return num(entry.summary->Grade); }}, Italic},
      {{"MARSS\nNumber", 13, Left, [](auto& entry) { return marssNumber(*entry.summary); }}},
      {{"Course\nName", 17, Left, [](auto& entry) { return allCourses[entry.course].CourseName.str(); }}, Italic},
      {{"Program\nCode", 7, Left, [](auto& entry) { return Fmt("%06d", entry.programCode); }}},
      {{"Course\nCode", 6, Left, [](auto& entry) { return Fmt("%02d", entry.courseCode); }}},
      {{"Course\nMinutes", 6, Right, [](auto& entry) { return num(entry.minutes); }}},
      {{"Grade", 5, Center, gradeOf}, Italic},
      {{"Prof", 4, Center, [](auto& entry) { return entry.isCredit ? "P" : "N"; }}},
      {{"TSA", 4, Center, [](auto& entry) { return yOrN(entry.hasAssessment); }}},
      {{"TSAProf", 7, Center, [](auto& entry) { return entry.passedAssessment ? "P" : "N"; }}}};
}

void preview(const std::vector<Entry>& entries) {
  const std::vector<Column> columns = reportColumns();
  TableReport<Entry> report(
      {columns.begin(), columns.end()},
      {.name = "Carl Perkins Report",
       .corner = Fmt("District#:%s Type:%s", StateDistrictNumberText.c_str(), DistrictTypeText.c_str()),
       .titles = {"  Carl Perkins Report"}});
  for (const Entry& entry : entries) {
    std::vector<ReportCell> cells;
    for (const Column& column : columns) cells.push_back({column.text(entry), column.face});
    report.addCells(std::move(cells));
  }
  report.rule();
  report.line(Fmt("Number of Carl Perkins records: %zu", entries.size()));
  report.preview();
}

std::optional<FileWriter> makeFile() {
  Progress progress("Creating Carl Perkins file...", 2);
  const auto run = marss::loadCurrentStudents(Rows::General | Rows::Schedules);
  progress.Set(1);
  const auto entries = run ? loadEntries(run->students(Who::Building)) : std::nullopt;
  return entries ? std::optional(perkinsFile(*entries)) : std::nullopt;
}
}  // namespace
}  // namespace perkins

void WritePerkinsFile() {
  if (!MayRead(Right::StateReporting)) return;
  const std::string name = "P" + marss::reportingUnit() + Fmt(".E%02d", marss::springYear());
  const auto path = AskOutputFile(name, "Create file named:");
  const auto file = path ? perkins::makeFile() : std::nullopt;
  if (file && file->save(*path, "I/O Error.  Error opening file."))
    WarningBox(Fmt("%d record(s) exported.", file->lines()));
}

void RunPerkinsReport() {
  const auto run = MayRead(Right::StateReporting) ? marss::loadCurrentStudents(Rows::Schedules) : std::nullopt;
  if (!run) return;
  std::vector<RunStudent> students = run->students(Who::Building);
  std::ranges::stable_sort(students, CompareStudents_Name, &RunStudent::slot);
  if (const auto entries = perkins::loadEntries(students)) perkins::preview(*entries);
}
