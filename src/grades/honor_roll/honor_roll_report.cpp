#include "grades/honor_roll/honor_roll_report.h"

#include "grades/honor_roll/honor_roll.h"
#include "grades/honor_roll/honor_roll_gpa.h"
#include "grades/period_choice.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "reports/export_format_dialog.h"
#include "reports/table_report.h"
#include "session/district_rules.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"

namespace {
struct Options {
  TermType term;
  bool printGpa;
  HonorRollOf who;
};

std::optional<Options> optionsDialog() {
  constexpr ItemId printGpaBox = 1001;
  const DlgScope dialog(159);
  PeriodChoice period({.popup = 2701, .firstRadio = 2401});
  DlgItem_SetCheck(printGpaBox, Preferences.HonorRollPrintGpa);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (hit == OK) break;
    period.Accept(hit);
  }
  Preferences.HonorRollPrintGpa = DlgItem_GetCheck(printGpaBox);
  return Options{period.Confirm(), Preferences.HonorRollPrintGpa != 0,
                 Dlg_Event().alt ? HonorRollOf::AllStudents : HonorRollOf::Qualified};
}

struct Row : HonorRollTable::Entry {
  int number;  // within the level
  std::string level;
  const StudentSummaryRecord& student() const { return MemoryList[recordNumber]; }
};

std::vector<Row> rowsOf(const HonorRollTable::Level& level, const Options& options) {
  std::vector<Row> rows;
  for (int number = 1; const HonorRollTable::Entry& entry : level.students)
    rows.push_back({entry, number++, options.who == HonorRollOf::AllStudents ? "All Students" : level.name});
  return rows;
}

std::string nameOf(const Row& row) { return FormatStudentName_LastFirst(row.student()); }
std::string gradeOf(const Row& row) { return Fmt("%2d", row.student().Grade); }

const ListColumn<Row> parish{"Parish", 6, Align::Right,
                             [](const Row& row) { return std::to_string(row.student().BusNumber); }};

std::vector<ListColumn<Row>> printedColumns(const Options& options) {
  std::vector<ListColumn<Row>> columns{
      {"#", 5, Align::Right, [](const Row& row) { return std::to_string(row.number); }},
      {"", 1, Align::Right, [](const Row& row) { return District_HonorRollStarsGpaOf4() && row.gpa >= 4 ? "*" : ""; }},
      {"Name", 30, Align::Left, nameOf},
      {"Gr", 3, Align::Right, gradeOf}};
  if (options.printGpa)
    columns.push_back({"GPA", 8, Align::Right, [](const Row& row) { return Fmt("%.3f", row.gpa); }});
  if (District_HonorRollShowsParish()) columns.push_back(parish);
  return columns;
}

std::vector<ListColumn<Row>> fileColumns(const Options& options) {
  const auto average = [&](double HonorRollTable::Entry::*value) {
    return [=](const Row& row) { return options.printGpa ? Fmt("%6.3f", row.*value) : ""; };
  };
  std::vector<ListColumn<Row>> columns{
      {"Stu #", 0, {}, [](const Row& row) { return std::to_string(row.student().StudentID); }},
      {"Full Name", 0, {}, nameOf},
      {"First Name", 0, {}, [](const Row& row) { return row.student().FirstName.str(); }},
      {"Last Name", 0, {}, [](const Row& row) { return row.student().LastName.str(); }},
      {"Grade", 0, {}, gradeOf}};
  if (District_HonorRollShowsParish()) columns.push_back(parish);
  columns.push_back({"GPA", 0, {}, average(&Row::gpa)});
  if (District_HonorRollAsksResponsibility()) columns.push_back({"Resp GPA", 0, {}, average(&Row::responsibility)});
  columns.push_back({"Honor Roll", 0, {}, &Row::level});
  columns.push_back({"Term", 0, {}, [=](const Row&) { return TermNames[options.term]; }});
  columns.push_back(
      {"Son / Daughter", 0, {}, [](const Row& row) { return row.student().Gender == 'M' ? "son" : "daughter"; }});
  return columns;
}

const std::vector<ListColumn<ContactRecord>> contactColumns{
    {"Primary Contact", 0, {}, FormatContactName},
    {"Address", 0, {}, [](const ContactRecord& contact) { return contact.Address.str(); }},
    {"City, State  Zip", 0, {}, FormatCityStateZip}};

void writeFile(const HonorRollTable& table, const Options& options) {
  std::vector<Row> rows;
  for (const HonorRollTable::Level& level : table.levels)
    std::ranges::move(rowsOf(level, options), std::back_inserter(rows));
  std::vector<std::uint32_t> students;
  for (const Row& row : rows) students.push_back(row.student().StuRefNum);
  const std::vector<ListColumn<Row>> columns = fileColumns(options);
  WriteAnalysisOrMailingFile(Table_Of(columns, rows), students,
                             options.who == HonorRollOf::AllStudents ? "Honor Roll All Students" : "Honor Roll",
                             contactColumns);
}

void preview(const HonorRollTable& table, const Options& options) {
  TableReport<Row> report(
      printedColumns(options),
      {.name = "Honor Roll", .none = "Nobody is on this list.", .textFile = [&] { writeFile(table, options); }});
  const bool all = options.who == HonorRollOf::AllStudents;
  for (const HonorRollTable::Level& level : table.levels) {
    if (all && level.students.empty()) continue;
    const std::string title = all ? "All Students" : level.name + " Honor Roll";
    report.newPage({Fmt("   %s%25s%s", title.c_str(), "", TermNames[options.term])});
    report.add(rowsOf(level, options));
  }
  report.preview();
}
}  // namespace

void RunHonorRoll() {
  const std::optional<Options> options = optionsDialog();
  if (!options || !LoadForCourseReport() || !ReadGradeNames()) return;
  if (MemList_CountInBuilding() == 0)
    return WarningBox("There are no students in the current building.  Unable to print an Honor Roll.");
  if (HonorRoll.HonorRollLevelCount < 1) return WarningBox("District.ini names no levels for the honor roll.");
  const std::optional<StudentRun> run = StudentRun::load(Rows::General | Rows::Schedules);
  if (!run) return;
  if (const auto table = BuildHonorRollTable(*run, options->term, options->who)) preview(*table, *options);
}
