#include "attendance/reports/report_by_student.h"

#include <algorithm>

#include "attendance/reports/report_parts.h"
#include "reports/export_format_dialog.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/runs/student_selection.h"
#include "students/student_values.h"

namespace attendance {
namespace {
struct Row {
  const StudentSummaryRecord& student;
  StudentFigures figures;
};
using Cell = std::function<std::string(const Row&)>;

std::string nameOf(const Row& row) { return FormatStudentName_LastFirst(row.student); }
std::string gradeOf(const Row& row) { return gradeLabel(row.student); }
std::string lastLocationOf(const Row& row) { return Fmt("%2d", row.figures.lastLocation); }

Cell number(const char* format, auto StudentSummaryRecord::*member) {
  return [=](const Row& row) { return Fmt(format, row.student.*member); };
}
Cell figure(std::size_t which, const char* format, const char* zero) {
  return [=](const Row& row) { return row.figures.values[which] == 0 ? zero : Fmt(format, row.figures.values[which]); };
}

// clang-format off
const std::vector<ListColumn<Row>> printedColumns{
    {"Name",   30, Align::Left,  nameOf},
    {"Stu",     8, Align::Right, number("%d", &StudentSummaryRecord::StudentID)},
    {"Gr",      3, Align::Right, gradeOf},
    {"Exc",     4, Align::Right, figure(TallyOf::TardiesExc, "%.0f", "."), "Tardy"},
    {"Unx",     3, Align::Right, figure(TallyOf::TardiesUnx, "%.0f", "."), "Tardy"},
    {"Total",   4, Align::Right, figure(TallyOf::Tardies, "%.0f", "."), "Tardy"},
    {"Exc",     5, Align::Right, figure(TallyOf::DaysAbsentExc, "%.1f", ". "), "Absent"},
    {"Unx",     5, Align::Right, figure(TallyOf::DaysAbsentUnx, "%.1f", ". "), "Absent"},
    {"Total",   5, Align::Right, figure(TallyOf::DaysAbsent, "%.1f", ". "), "Absent"},
    {"Attend",  6, Align::Right, figure(TallyOf::DaysPresent, "%.1f", ". ")},
    {"Nomem",   6, Align::Right, figure(TallyOf::NonmemberDays, "%.1f", ". ")},
    {"Cn",      2, Align::Right, number("%d", &StudentSummaryRecord::County)},
    {"Rs",      2, Align::Right, number("%d", &StudentSummaryRecord::ResidentStatus)},
    {"Tr",      2, Align::Right, number("%d", &StudentSummaryRecord::Transported)},
    {"LL",      2, Align::Right, lastLocationOf}};

const std::vector<ListColumn<Row>> fileColumns{
    {"Name",     0, {}, [](const Row& row) { return nameOf(row).substr(0, 22); }},
    {"Stu #",    0, {}, number("%9d", &StudentSummaryRecord::StudentID)},
    {"Grade",    0, {}, gradeOf},
    {"Exc Tdy",  0, {}, figure(TallyOf::TardiesExc, "%3.0f", "0")},
    {"Unx Tdy",  0, {}, figure(TallyOf::TardiesUnx, "%3.0f", "0")},
    {"Tot Tdy",  0, {}, figure(TallyOf::Tardies, "%3.0f", "0")},
    {"Exc Abs",  0, {}, figure(TallyOf::DaysAbsentExc, "%5.1f", "0")},
    {"Unx Abs",  0, {}, figure(TallyOf::DaysAbsentUnx, "%5.1f", "0")},
    {"Tot Abs",  0, {}, figure(TallyOf::DaysAbsent, "%5.1f", "0")},
    {"Attend",   0, {}, figure(TallyOf::DaysPresent, "%5.1f", "0")},
    {"Nonmem",   0, {}, figure(TallyOf::NonmemberDays, "%5.1f", "0")},
    {"County",   0, {}, number("%2d", &StudentSummaryRecord::County)},
    {"Res",      0, {}, number("%2d", &StudentSummaryRecord::ResidentStatus)},
    {"Trans",    0, {}, number("%2d", &StudentSummaryRecord::Transported)},
    {"Last Loc", 0, {}, lastLocationOf}};
// clang-format on

// How the two reports differ.
struct Listing {
  std::string name, fileName;
  std::string criterion;  // the second title line
  TallyOptions tally;
  SortBy sort;
  std::function<bool(const TallyRow&)> isListed = [](const TallyRow&) { return true; };
};

std::vector<int> studentsOf(const DaysAndGrades& range, SortBy sort) {
  std::vector<int> students =
      SelectStudents({.by = PickBy::Grade, .from = range.fromGrade, .to = range.toGrade, .members = false},
                     "Everyone present for this range of days.");
  if (sort != SortBy::Grade)
    std::ranges::sort(students, sort == SortBy::Name ? CompareStudents_Name : CompareStudents_HomeroomName);
  return students;
}

std::vector<Row> rowsOf(std::span<const int> students, const AttendanceTally& tally, const Listing& listing) {
  std::vector<Row> rows;
  for (const int student : students)
    if (const auto figures = tally.student(student); figures && listing.isListed(figures->values))
      rows.push_back({MemoryList[student], *figures});
  return rows;
}

void writeFile(const std::vector<Row>& rows, std::string_view name) {
  std::vector<std::uint32_t> students;
  for (const Row& row : rows) students.push_back(row.student.StuRefNum);
  WriteAnalysisOrMailingFile(Table_Of(fileColumns, rows), students, name);
}

void preview(const Listing& listing, const DaysAndGrades& range, const SchoolCalendar& calendar) {
  const std::vector<int> students = studentsOf(range, listing.sort);
  if (students.empty()) return;
  const std::optional<AttendanceTally> tally = AttendanceTally::load(listing.tally);
  if (!tally) return;

  const std::string grades = Fmt("        Grade %d through grade %d", range.fromGrade, range.toGrade);
  TableReport<Row> report(printedColumns,
                          {.name = listing.name,
                           .titles = {daysText(calendar, range.days()) + grades, listing.criterion},
                           .textFile = [&] { writeFile(rowsOf(students, *tally, listing), listing.fileName); }});
  if (listing.sort == SortBy::Advisor) {
    for (const auto advisees : Groups_Of(students, [](int student) { return MemoryList[student].Homeroom; })) {
      const StudentSummaryRecord& first = MemoryList[advisees.front()];
      report.newPage({Fmt("Advisor : %d %s", first.Homeroom, AdvisorText(first).c_str())});
      report.add(rowsOf(advisees, *tally, listing));
    }
  } else {
    report.add(rowsOf(students, *tally, listing));
  }
  report.preview();
}
}  // namespace

void ReportByStudent(const AttendanceReportOptions& options, const SchoolCalendar& calendar) {
  preview({.name = "Report by Student",
           .fileName = "Report by Student",
           .criterion = codesText(options.tally().codes),
           .tally = options.tally(),
           .sort = options.sort},
          options, calendar);
}

void AbsentTardyCheck(const AbsentTardyOptions& options, const SchoolCalendar& calendar) {
  constexpr const char* excuses[] = {"Excused", "Unexcused", ""};
  const bool atMost = options.comparison == AbsentTardyOptions::AtMost;
  const bool absences = options.kind == CountedKind::Absences;
  const int excuse = static_cast<int>(options.excuse) - 1;  // a TallyRow has the three in the same order
  const std::size_t compared = (absences ? TallyOf::DaysAbsentExc : TallyOf::TardiesExc) + excuse;
  const auto isListed = [&](const TallyRow& values) {
    return atMost ? values[compared] <= options.threshold : values[compared] >= options.threshold;
  };
  preview({.name = "Absent / Tardy  Report",
           .fileName = "Abs-Tdy Check",
           .criterion = Fmt("%s %1.1f %s %s", atMost ? "<=" : ">=", options.threshold, excuses[excuse],
                            absences ? "Absences" : "Tardies"),
           .tally = {.days = options.days()},
           .sort = SortByGradeChoice ? SortBy::Grade : SortBy::Name,
           .isListed = isListed},
          options, calendar);
}

}  // namespace attendance

void RunReportByStudent() {
  using namespace attendance;
  const auto calendar = loadCalendar();
  if (!calendar) return;
  const auto options = ReportByStudentDialog("Report By Student", AlsoAsk::GradesAndSort, *calendar);
  if (options && LoadForReport()) ReportByStudent(*options, *calendar);
}

void RunAbsentTardyCheck() {
  using namespace attendance;
  const auto calendar = loadCalendar();
  if (!calendar) return;
  const auto options = AbsentTardyCheckDialog(*calendar);
  if (options && LoadForReport()) AbsentTardyCheck(*options, *calendar);
}
