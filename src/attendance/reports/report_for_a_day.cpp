#include "attendance/reports/report_for_a_day.h"

#include <algorithm>

#include "attendance/reports/report_options.h"
#include "attendance/reports/report_parts.h"
#include "platform/alerts.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/contact_kinds.h"
#include "students/student_values.h"

namespace attendance {
namespace {
struct Row {
  RunStudent student;
  ListedDay day;
};

std::string nameOf(const Row& row) { return FormatStudentName_LastFirst(*row.student.summary); }
std::string numberOf(const Row& row) { return std::to_string(row.student.summary->StudentID); }
template <ListedDay::Place Place>
std::string markOf(const Row& row) {
  return row.day.markText(Place);
}

const std::vector<ListColumn<Row>> printedColumns{
    {"Name", 28, Align::Left, nameOf},
    {"ID#", 9, Align::Right, numberOf},
    {"Grade", 8, Align::Center, [](const Row& row) { return gradeLabel(*row.student.summary); }},
    {"", 10, Align::Left, markOf<ListedDay::TardyAm>},
    {"", 10, Align::Left, markOf<ListedDay::TardyPm>},
    {"", 10, Align::Left, markOf<ListedDay::AbsentAm>},
    {"", 0, Align::Left, markOf<ListedDay::AbsentPm>}};

// "AE", "TU" or two blanks.
std::string halfDayCode(std::uint8_t absent, std::uint8_t tardy) {
  if (absent != ListedDay::None) return absent == ListedDay::Excused ? "AE" : "AU";
  if (tardy != ListedDay::None) return tardy == ListedDay::Excused ? "TE" : "TU";
  return "  ";
}

std::string attendanceArrayOf(const Row& row) {
  const auto& marks = row.day.marks;
  return halfDayCode(marks[ListedDay::AbsentAm], marks[ListedDay::TardyAm]) +
         halfDayCode(marks[ListedDay::AbsentPm], marks[ListedDay::TardyPm]);
}

void ExportPhoneNotificationFile(const std::vector<Row>& rows, const SchoolCalendar& calendar) {
  const std::optional<StudentRun> run = StudentRun::load(Rows::Contacts);
  if (!run) return;
  const auto contactOf = [&](const Row& row) {
    const auto found = nthContact(run->contacts(), row.student.summary->StuRefNum, PrimaryForReports, 1);
    return found ? found->contact : ContactRecord{};
  };
  const std::vector<ListColumn<Row>> columns{
      {"Home Phone", 0, {}, [&](const Row& row) { return GetContactPhoneOfKind(contactOf(row), HomePhone); }},
      {"Student Name", 0, {}, nameOf},
      {"Student #", 0, {}, numberOf},
      {"Email", 0, {}, [&](const Row& row) { return contactOf(row).Email.str(); }},
      {"Grade", 0, {}, [](const Row& row) { return GradeCodeText(row.student.summary->Grade); }},
      {"Date", 0, {}, [&](const Row& row) { return dateText(calendar, row.day.number); }},
      {"AttendanceArray", 0, {}, attendanceArrayOf},
      {"LanguageInd", 0, {}, [](const Row&) { return ""; }},
      {"SchoolCode", 0, {}, [](const Row&) { return LoggedInBuildingText; }}};
  WriteTextFile(columns, rows, "SchoolConnects.tab", "\r\n", IoErrorCreatingTextFile);
}

std::string totalsText(const std::vector<Row>& rows) {
  double daysAbsent = 0;
  int tardies = 0;
  for (const Row& row : rows) {
    daysAbsent += row.day.daysAbsent;
    tardies += row.day.tardies;
  }
  return Fmt("Total Student Days Absent = %5.1f      Total Tardies = %d", daysAbsent, tardies);
}

void ReportForADay(int dayNumber, const SchoolCalendar& calendar) {
  const std::optional<StudentRun> run = StudentRun::load(Rows::Attendance);
  if (!run) return;
  std::vector<Row> rows;
  for (const RunStudent& student : run->students(Who::Building)) {
    if (!isInAttendance(*student.summary)) continue;
    const auto days = listedDays(student, {dayNumber - 1, dayNumber - 1});
    if (!days) return;
    if (!days->empty()) rows.push_back({student, days->front()});
  }
  if (rows.empty()) return WarningBox(Fmt("Everyone present on day # %d.", dayNumber));
  std::ranges::sort(rows, SortByGradeChoice ? CompareStudents_GradeName : CompareStudents_Name,
                    [](const Row& row) { return row.student.slot; });

  TableReport<Row> report(printedColumns,
                          {.name = "Report for a Day",
                           .titles = {Fmt("Day # %d  %s", dayNumber, dayText(calendar, dayNumber).c_str())},
                           .textFile = [&] { ExportPhoneNotificationFile(rows, calendar); }});
  report.add(rows);
  report.foot({totalsText(rows)});
  report.preview();
}
}  // namespace
}  // namespace attendance

void RunReportForADay() {
  using namespace attendance;
  const auto calendar = loadCalendar();
  if (!calendar) return;
  const auto day = ReportForADayDialog(*calendar);
  if (day && LoadForReport()) ReportForADay(*day, *calendar);
}
