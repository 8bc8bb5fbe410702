#include "scheduling/student_reports/schedule_table.h"

#include <algorithm>

#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "scheduling/report_options.h"
#include "scheduling/term_choice.h"
#include "session/admin_info.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
struct ScheduleTableOptions : GradeRange {
  bool QuarterMode = true;  // false: trimesters
  int Quarter = 1;
  StudentSort SortBy = StudentSort::Name;
  bool laterClassesOnly = false;  // on paper, for the second trimester: OK with the Alt key

  TermType term() const { return TermOfFamily(QuarterMode ? Term::Qtr1 : Term::Tri1, Quarter - 1); }
  bool operator==(const ScheduleTableOptions&) const = default;
};

bool ScheduleTableOptionsDialog(ScheduleTableOptions& options) {
  using Options = ScheduleTableOptions;
  constexpr ItemId termBox = 2503, fourthQuarter = 2404;
  const DlgScope dialog(115);
  if (!options.QuarterMode) DlgItem_SetText(termBox, "&Trimester");
  DlgItem_Show(fourthQuarter, options.QuarterMode);
  if (!Dlg_AskOptions<Options>(
          dialog,
          {fromGrade(), toGrade(), Field_Radio(2401, 4, &Options::Quarter), Field_Radio(2405, 2, &Options::SortBy)},
          options))
    return false;
  options.laterClassesOnly = Dlg_Event().alt && options.term() == Term::Tri2;
  return true;
}

// The classes that run when a quarter or trimester begins are listed above those that begin during it.
struct TermsShown {
  TermType reported;
  std::vector<TermType> first, later;
};
const TermsShown termsShown[] = {
    {Term::Qtr1, {Term::Sem1, Term::Qtr1, Term::Tri1, Term::Hex1}, {Term::Hex2}},
    {Term::Qtr2, {Term::Sem1, Term::Qtr2, Term::Tri1, Term::Hex2}, {Term::Tri2, Term::Hex3}},
    {Term::Qtr3, {Term::Sem2, Term::Qtr3, Term::Tri2, Term::Hex4}, {Term::Tri3, Term::Hex5}},
    {Term::Qtr4, {Term::Sem2, Term::Qtr4, Term::Tri3, Term::Hex5}, {Term::Hex6}},
    {Term::Tri1, {Term::Sem1, Term::Qtr1, Term::Tri1, Term::Hex1}, {Term::Qtr2, Term::Hex2}},
    {Term::Tri2, {Term::Sem1, Term::Qtr2, Term::Tri2, Term::Hex3}, {Term::Sem2, Term::Qtr3, Term::Hex4}},
    {Term::Tri3, {Term::Sem2, Term::Qtr3, Term::Tri3, Term::Hex5}, {Term::Qtr4, Term::Hex6}}};
constexpr std::size_t ClassesInACell = 3;

struct Row {
  const StudentSummaryRecord& student;
  std::array<std::vector<ScheduleSlot>, PeriodLimit> periods{};
};

std::vector<Row> rowsOf(const std::vector<RunStudent>& students, const TermsShown& shown) {
  const auto isReported = [&](const ScheduleSlot& slot) {
    return GetSectionPeriod(slot.course, slot.section) > 0 &&
           inTermReport(shown.reported, GetSectionTermCode(slot.course, slot.section));
  };
  std::vector<Row> rows;
  for (const RunStudent& student : students) {
    const std::vector<ScheduleSlot> slots = takenSlots(*student.grades);
    if (std::ranges::none_of(slots, isReported)) continue;
    Row& row = rows.emplace_back(Row{*student.summary});
    for (const auto* terms : {&shown.first, &shown.later})
      for (const ScheduleSlot& slot : slots) {
        const auto period = GetSectionPeriod(slot.course, slot.section);
        if (!period || row.periods[*period].size() == ClassesInACell) continue;
        if (std::ranges::count(*terms, GetSectionTermCode(slot.course, slot.section)))
          row.periods[*period].push_back(slot);
      }
  }
  return rows;
}

std::string nameOf(const Row& row) { return FormatStudentName_Full(row.student); }
std::string courseName(int course, int) { return allCourses[course].CourseName.str(); }

std::function<std::string(const Row&)> cell(int period, std::string (*text)(int course, int section),
                                            const char* separator) {
  return [=](const Row& row) {
    std::string joined;
    for (const char* before = ""; const ScheduleSlot& slot : row.periods[period])
      joined += std::exchange(before, separator) + text(slot.course, slot.section);
    return joined;
  };
}

void ExportScheduleTable(const std::vector<Row>& rows) {
  std::vector<ListColumn<Row>> columns{{"Student Name", 0, {}, nameOf},
                                       {"Student #", 0, {}, [](const Row& row) { return num(row.student.StudentID); }}};
  for (int period = 1; period <= LastPeriodNumber; ++period) {
    columns.push_back({Fmt("Per. %d Class", period), 0, {}, cell(period, courseName, " / ")});
    columns.push_back({Fmt("Per. %d Teacher", period), 0, {}, cell(period, GetSectionTeacherName, " / ")});
    columns.push_back({Fmt("Per. %d Room", period), 0, {}, cell(period, GetSectionRoomName, " / ")});
  }
  WriteTextFile(columns, rows, "Student Schedules", "\r", ErrorCreatingTextFile);
}

void PrintScheduleTable(const ScheduleTableOptions& options) {
  const auto run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  const std::vector<RunStudent> students = studentsOfGrades(*run, options, options.SortBy);
  if (students.empty()) return;
  const TermsShown& shown = *std::ranges::find(termsShown, options.term(), &TermsShown::reported);
  TermsShown printed = shown;
  if (options.laterClassesOnly) printed.first.clear();

  std::vector<ListColumn<Row>> columns{{"", 16, Align::Left, nameOf}};
  for (int period = 1; period <= LastPeriodNumber; ++period)
    columns.push_back({num(period), 8, Align::Left, cell(period, courseName, "\n")});
  const ReportLine title{{Fmt(options.QuarterMode ? "Quarter %d" : "Trimester %d", options.Quarter)},
                         {Fmt("Date printed : %s", TodayDateText().c_str()), 0, Align::Right}};
  TableReport<Row> report(columns, {.name = "Schedule Table",
                                    .titles = {title},
                                    .none = "No student in these grades has a class in this term.",
                                    .setup = {.landscape = true},
                                    .textFile = [&] { ExportScheduleTable(rowsOf(students, shown)); }});
  for (const Row& row : rowsOf(students, printed)) {
    std::vector<ReportCell> cells = report.cellsOf(row);
    cells.front().face = Bold;
    report.addCells(std::move(cells));
  }
  report.preview();
}
}  // namespace
}  // namespace scheduling

void ScheduleTableCommand() {
  if (!MayRead(Right::Schedules)) return;
  scheduling::ScheduleTableOptions options;
  options.QuarterMode = Preferences.ScheduleSort == 0;
  options.Quarter = TermOrdinalInFamily(TermOfToday(options.QuarterMode ? Term::Qtr1 : Term::Tri1)) + 1;
  if (ScheduleTableOptionsDialog(options) && LoadForCourseReport()) PrintScheduleTable(options);
}
