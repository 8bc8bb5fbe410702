#include "grades/gpa/gpa_report.h"

#include "grades/gpa/gpa.h"
#include "grades/period_choice.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/dialogs.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/district_rules.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"
#include "students/windows/which_students.h"

namespace {
struct Options {
  StudentSelection students;
  TermType term = Term::None;
  bool weighted = true;
};

std::optional<Options> optionsDialog() {
  constexpr ItemId weightedBox = 1001;
  const DlgScope dialog(163);
  Options options;
  PeriodChoice period({.popup = 2701, .firstRadio = 2401});
  constexpr WhichItems items{2407, 1101, 1102, 1103, 1104, 2601, 2602, 1061, 1062};
  WhichStudents which(items, options.students);
  DlgItem_SetCheck(weightedBox, true);
  DlgItem_Show(weightedBox, District_OffersUnweightedGpa());
  which.SelectField();
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (hit == OK && which.Complete()) break;
    if (!which.Accept(hit)) period.Accept(hit);
  }
  options.term = period.Confirm();
  options.weighted = DlgItem_GetCheck(weightedBox);
  return options;
}

struct Row {
  const StudentSummaryRecord& student;
  Gpa term, year, start, end;  // the last two are cumulative
  double creditsAtStart, creditsAtEnd;
};

Row rowOf(const RunStudent& student, const Options& options) {
  const StuSchedGradesRec& schedule = *student.grades;
  const int level = student.summary->Grade;
  const auto average = [&](Counting counting, TermType asOf, bool carriedIn) {
    return gpa(schedule, counting, {asOf, level, carriedIn, options.weighted});
  };
  return {.student = *student.summary,
          .term = average(Counting::Period, options.term, false),
          .year = average(Counting::ThroughTerm, options.term, false),
          .start = average(Counting::ThroughTerm, Term::None, true),
          .end = average(Counting::ThroughTerm, options.term, true),
          .creditsAtStart = schedule.earned,
          .creditsAtEnd = credits(schedule, options.term, level)};
}

using Cell = std::function<std::string(const Row&)>;
Cell figure(Gpa Row::*which, double Gpa::*value = &Gpa::gpa) {
  return [=](const Row& row) { return Fmt("%6.3f", row.*which.*value); };
}
Cell marker(Gpa Row::*which) {
  return [=](const Row& row) { return (row.*which).incomplete > 0 ? "*I" : ""; };
}
Cell marked(Gpa Row::*which) {
  return [=](const Row& row) { return figure(which)(row) + marker(which)(row); };
}
Cell credit(double Row::*which) {
  return [=](const Row& row) { return Fmt("%7.3f", row.*which); };
}

std::vector<ListColumn<Row>> afterStudent(const std::vector<ListColumn<Row>>& figures) {
  std::vector<ListColumn<Row>> columns{
      {"Advisor", 15, Align::Left, [](const Row& row) { return AdvisorText(row.student); }},
      {"Grade", 5, Align::Right, [](const Row& row) { return GradeCodeText(row.student.Grade); }},
      {"Name", 18, Align::Left, [](const Row& row) { return FormatStudentName_LastFirst(row.student); }},
      {"Number", 7, Align::Right, [](const Row& row) { return num(row.student.StudentID); }}};
  columns.insert(columns.end(), figures.begin(), figures.end());
  return columns;
}

// clang-format off
std::vector<ListColumn<Row>> printedColumns(const std::string& term) {
  return afterStudent({{term,          5, Align::Right, figure(&Row::term), "GPA"},
                       {"",            1, Align::Left,  marker(&Row::term), "GPA"},
                       {"Year",        5, Align::Right, figure(&Row::year), "GPA"},
                       {"",            1, Align::Left,  marker(&Row::year)},
                       {"Start",       5, Align::Right, figure(&Row::start), "Cum GPA"},
                       {"End " + term, 8, Align::Right, figure(&Row::end), "Cum GPA"},
                       {"",            1, Align::Left,  marker(&Row::end)},
                       {"Start",       6, Align::Right, credit(&Row::creditsAtStart), "Credits"},
                       {"End " + term, 8, Align::Right, credit(&Row::creditsAtEnd), "Credits"}});
}

std::vector<ListColumn<Row>> fileColumns(const std::string& term) {
  return afterStudent({{term + " GPA",           0, {}, marked(&Row::term)},
                       {"Year GPA",              0, {}, marked(&Row::year)},
                       {"Cum GPA start",         0, {}, figure(&Row::start)},
                       {"Cum GPA after " + term, 0, {}, marked(&Row::end)},
                       {"Cum Grade Points",      0, {}, figure(&Row::end, &Gpa::points)},
                       {"Cum Att Credits",       0, {}, figure(&Row::end, &Gpa::attempted)},
                       {"Credits start",         0, {}, credit(&Row::creditsAtStart)},
                       {"Credits after " + term, 0, {}, credit(&Row::creditsAtEnd)}});
}
// clang-format on

void preview(const Options& options, const std::vector<Row>& rows) {
  const std::string name = "Grade Point Averages", term = TermNames[options.term];
  TableReport<Row> report(
      printedColumns(term),
      {.name = name,
       .corner = !District_OffersUnweightedGpa() ? name
                 : options.weighted              ? "Weighted GPAs"
                                                 : "Unweighted GPAs",
       .textFile = [&] { WriteTextFile(fileColumns(term), rows, name, "\r", ErrorCreatingTextFile); }});
  report.add(rows);
  report.preview();
}
}  // namespace

void RunGradePointAverages() {
  const std::optional<Options> options = optionsDialog();
  if (!options || !LoadForCourseReport() || !ReadGradeNames()) return;
  const std::vector<int> students = SelectStudents(options->students);
  if (students.empty()) return;
  const std::optional<StudentRun> run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  std::vector<Row> rows;
  for (const int student : students) rows.push_back(rowOf(run->at(student), *options));
  preview(*options, rows);
}
