// Window: Lunch Count / Attendance By Teacher: what each teacher has sent on a day.
#include "attendance/periods/reports/period_parts.h"
#include "attendance/periods/reports/period_reports.h"
#include "attendance/periods/teacher_counts.h"
#include "platform/alerts.h"
#include "staff/teachers_rooms.h"

namespace periods {
namespace {
struct Teacher {
  std::string name;
  TeacherLunchCountRec sent = {};
  bool received(int period) const { return sent.Periods[period] == 'A' || sent.Periods[period] == 'P'; }
};

std::optional<std::vector<Teacher>> teachersOf(int day) {
  const OneMoment moment;
  auto sent = ReadTeacherLunchCounts(day);
  if (!sent) return {};
  std::vector<Teacher> teachers;
  for (int number = 0; const auto& name : CurrentAdminInfo->TeacherNames) {
    if (!Str_Trim(name).empty()) teachers.push_back({Str_TrimTrailing(name), (*sent)[number]});
    ++number;
  }
  return teachers;
}

std::vector<ListColumn<Teacher>> columnsOf(const LunchCounts& names) {
  std::vector<ListColumn<Teacher>> columns{{"Teacher Name", 19, Align::Left, &Teacher::name}};
  for (int n = 0; n < names.LunchCountNumber; ++n)
    columns.push_back({names.LunchCountNames[n].str(), 6, Align::Right, [=](const Teacher& teacher) {
                         return teacher.sent.Counts[n] > 0 ? num(teacher.sent.Counts[n]) : ".";
                       }});
  for (int period = 0; period <= LastPeriodNumber; ++period)
    columns.push_back({num(period), 4, Align::Right,
                       [=](const Teacher& teacher) { return teacher.received(period) ? "R" : "."; }, "Periods"});
  return columns;
}

std::vector<ReportCell> totalsOf(const std::vector<Teacher>& teachers, const LunchCounts& names) {
  std::vector<ReportCell> cells{{"Totals", Bold}};
  for (int n = 0; n < names.LunchCountNumber; ++n) {
    int sum = 0;
    for (const Teacher& teacher : teachers) sum += teacher.sent.Counts[n];
    cells.push_back({num(sum), Bold});
  }
  for (int period = 0; period <= LastPeriodNumber; ++period)
    cells.push_back({num(std::ranges::count_if(teachers, [=](const Teacher& t) { return t.received(period); })), Bold});
  return cells;
}
}  // namespace
}  // namespace periods

void LunchCountByTeacherCommand() {
  using namespace periods;
  const auto calendar = loadReasonsAndCalendar();
  if (!calendar) return;
  const auto options = DayOrReasonOptionsDialog(AskFor::LunchCountDay, *calendar);
  if (!options || !LoadForReport() || !ReadLunchCountNames()) return;
  const auto teachers = teachersOf(options->day);
  if (!teachers)
    return WarningBox(
        Fmt("The Period Attendance record for day #%d can't be read.  Cannot print report now.", options->day));
  const std::string day = Fmt("Day # %d  %s", options->day, attendance::dayText(*calendar, options->day).c_str());
  TableReport<Teacher> report(
      columnsOf(*CurrentAdminInfo),
      {.name = "Lunch Count / Attendance Reporting", .titles = {ReportLine("By Teacher", 0, Align::Right), day}});
  report.onEveryPage([&] {
    report.addCells(totalsOf(*teachers, *CurrentAdminInfo));
    report.rule();
  });
  report.add(*teachers);
  report.preview();
}
