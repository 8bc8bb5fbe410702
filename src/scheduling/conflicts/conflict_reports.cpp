#include "scheduling/conflicts/conflict_reports.h"

#include <algorithm>
#include <set>
#include <tuple>
#include <utility>

#include "platform/lists.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "scheduling/conflicts/student_conflicts.h"
#include "scheduling/course_columns.h"
#include "scheduling/schedule_draft.h"
#include "scheduling/scheduler/run_options.h"
#include "session/admin_info.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
using Options = ScheduleRunOptions;

struct ConflictPrintRow {
  int course;
  TermType term;
  int pinnedPeriod;  // of the section into which the student is locked; otherwise 0
  bool isConflict;
};
struct StudentInConflict {
  const StudentSummaryRecord* student;
  std::vector<ConflictPrintRow> rows;
};

auto placeOf(const ConflictPrintRow& row) {  // as the workstation sorts schedules
  const int ordinal = TermOrdinalInFamily(row.term);
  const bool byTrimesters = Preferences.ScheduleSort == 1;
  if (IsYearLongCourse(allCourses[row.course]))
    return std::tuple(byTrimesters ? ordinal : std::min(ordinal, 1), row.course, ordinal);
  const int key = byTrimesters ? TermSortRank_ByTrimester(row.term) : TermInTimeFrame(Semester2Only, row.term);
  return std::tuple(key, row.course, ordinal);
}

std::vector<ConflictPrintRow> rowsOf(const std::vector<ConflictRequest>& requests, Options::Include include) {
  std::vector<ConflictPrintRow> rows;
  for (const auto& [request, isToBlame] : requests) {
    if (!isToBlame && include != Options::AllCourses) continue;
    std::set<TermType> terms;
    for (const Choice* choice : request.choices)
      if (terms.insert(choice->term).second)
        rows.push_back({request.course, choice->term, request.lockedSection ? choice->period : 0, isToBlame});
  }
  std::ranges::stable_sort(rows, {}, placeOf);
  return rows;
}

// None: stopped.
std::optional<std::vector<StudentInConflict>> analyze(const std::vector<RunStudent>& students, const Options& options,
                                                      Blame blame) {
  const SectionMasks masks(options.frame);
  const int count = static_cast<int>(students.size());
  Progress progress("Analyzing :", count, true);
  std::vector<StudentInConflict> found;
  int n = 0;
  Patience patience([&] {
    const StudentSummaryRecord& student = *students[n].summary;
    return progress.Set(n, Fmt("Analyzing : %s, %s...", student.LastName.c_str(), student.FirstName.c_str()));
  });
  for (; n < count && !patience.isOver(); ++n)
    if (const auto requests = conflictsOf(*students[n].grades, masks, options, blame, patience); !requests.empty())
      found.push_back({students[n].summary, rowsOf(requests, options.include)});
  if (!patience.isOver()) return found;
  Sound_Beep();
  return {};
}

std::vector<TableText::Column> printedColumns() {
  std::vector<TableText::Column> columns{
      {"#", 3, Align::Right}, {"Course", 17, Align::Left}, {"Offered", 8, Align::Left}};
  columns.insert(columns.end(), LastPeriodNumber + 1, {"", 1, Align::Right, "Periods"});
  columns.push_back({"", 1, Align::Left});
  columns.insert(columns.end(), CycleDayCount, {"", 1, Align::Right, "Days Met"});
  columns.push_back({"", 14, Align::Left});
  return columns;
}

// A line for each pattern of days on which the course meets in that term.
void addCourse(Report& report, const ConflictPrintRow& row, Face face) {
  const NewCoursesStruct& course = allCourses[row.course];
  std::set<int> periods;
  std::vector<std::uint16_t> dayPatterns;
  for (const int section : ListActiveSectionsSorted(row.course, row.term)) {
    if (const std::optional<int> period = GetSectionPeriod(row.course, section)) periods.insert(*period);
    const std::uint16_t days = GetSectionDaysMet(row.course, section);
    if (!std::ranges::count(dayPatterns, days)) dayPatterns.push_back(days);
  }
  const std::string term = IsYearLongCourse(course) ? Fmt("Yr%s", TermShortNames[row.term]) : TermNames[row.term];
  std::vector<ReportCell> cells{{std::to_string(row.course), face}, {course.CourseName.str(), face}, {term, face}};
  for (int period = 0; period <= LastPeriodNumber; ++period)
    cells.push_back({periods.contains(period) ? std::to_string(period) : ".",
                     period > 0 && period == row.pinnedPeriod ? Bold : face});
  cells.emplace_back();
  const std::size_t firstDay = cells.size();
  std::string block = course.BlockLength != 0 ? Fmt("%d Period Block", course.BlockLength + 1) : "";
  for (const std::uint16_t days : dayPatterns) {
    for (const char label : cycleDaysText(days, '.')) cells.push_back({std::string(1, label), face});
    cells.push_back({block, face});
    report.addCells(cells);
    cells.assign(firstDay, {});  // further lines have only days
    block.clear();
  }
}

void printConflicts(const std::vector<RunStudent>& students, const Options& options) {
  const auto found = analyze(students, options, Blame::Found);
  if (!found) return;
  Report report({.name = "Scheduling Conflicts",
                 .none = options.recordNumber ? "This student has no conflicts." : "No student has a conflict."},
                printedColumns());
  for (const StudentInConflict& each : *found)
    report.together([&] {
      const StudentSummaryRecord& student = *each.student;
      report.line({{FormatStudentName_LastFirst(student)},
                   {Fmt("%d - Grade %s", student.StudentID, GradeCodeText(student.Grade).c_str()), 32},
                   {"As of : " + TodayDateText(), 52}});
      report.rule();
      for (const ConflictPrintRow& row : each.rows)
        addCourse(report, row, row.isConflict && options.include == Options::AllCourses ? Bold : Plain);
      report.gap();
    });
  report.preview();
}

struct ConflictTotalsRow {
  int grade, students = 0, conflicts = 0;

  std::string share(int count) const {
    const std::string percent = students > 0 ? std::to_string((200 * count + students) / (2 * students)) : "--";
    return Fmt("%d / %d = %s%%", count, students, percent.c_str());
  }
};

bool ConflictTotalsDialog(std::vector<ConflictTotalsRow> rows) {  // true: the user wants them printed
  using Row = const ConflictTotalsRow&;
  constexpr ItemId list = 2601, print = 1061;
  const DlgScope dialog(207);
  RowList<ConflictTotalsRow> totals(
      list, {{"Grade", 6, Align::Right, [](Row row) { return std::to_string(row.grade); }},
             {"No Conflicts", 22, Align::Right, [](Row row) { return row.share(row.students - row.conflicts); }},
             {"Conflicts", 22, Align::Right, [](Row row) { return row.share(row.conflicts); }}});
  totals.Show(std::move(rows));
  Win_Show(dialog);
  for (;;)
    if (const ItemId hit = Dlg_Modal(); hit == OK || hit == print) return hit == print;
}

bool viewTotals(const std::vector<RunStudent>& students, const Options& options) {  // true: print them too
  const auto found = analyze(students, options, Blame::Unasked);
  if (!found) return false;
  Sound_Beep();
  std::vector<ConflictTotalsRow> rows;
  for (int grade = options.fromGrade; grade <= options.toGrade; ++grade) rows.push_back({grade});
  for (const RunStudent& student : students) ++rows[student.summary->Grade - options.fromGrade].students;
  for (const StudentInConflict& each : *found) ++rows[each.student->Grade - options.fromGrade].conflicts;
  return ConflictTotalsDialog(std::move(rows));
}
}  // namespace
}  // namespace scheduling

void StudentConflictsCommand() {
  using namespace scheduling;
  if (!MayRead(Right::Schedules)) return;
  const std::optional<Options> options = ScheduleIntoClassesDialog(RunPurpose::Conflicts);
  const auto run = options && LoadForCourseReport() ? StudentRun::load(Rows::Schedules) : std::nullopt;
  if (!run) return;
  const std::vector<RunStudent> students = studentsOfGrades(*run, *options, StudentSort::Name);
  if (!students.empty() && (!options->viewTotals || viewTotals(students, *options))) printConflicts(students, *options);
}

void ConflictsForAStudentCommand() {
  using namespace scheduling;
  if (!MayRead(Right::Schedules)) return;
  const std::optional<Options> options = ConflictsForAStudentDialog(RunPurpose::Conflicts);
  if (!options || !LoadCourseData()) return;
  const int student = options->recordNumber;
  if (const std::optional<StuSchedGradesRec> schedule = ReadSchedule(student))
    printConflicts({{.slot = student, .summary = &MemoryList[student], .grades = &*schedule}}, *options);
}
