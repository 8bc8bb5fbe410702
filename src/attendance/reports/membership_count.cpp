#include "attendance/reports/membership_count.h"

#include <numeric>

#include "attendance/reports/report_parts.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"

namespace attendance {
namespace {
using ByGrade = std::array<int, GradeLevels.size()>;

struct DayCounts {
  ByGrade female{}, male{}, all{};  // female: all who are not "M"
};

struct Row {
  std::string day, sex;
  const ByGrade& counts;
};

std::vector<DayCounts> countMembers(const StudentRun& run, const AttendanceTally& tally, DayRange days) {
  std::vector<DayCounts> counts(SchoolDayCount);
  for (const RunStudent& student : run.students(Who::Building)) {
    const AdminInfoRecord* building = AdminInfoOfBuilding(BuildingIndexOfNumber(student.summary->DbBuildingNumber));
    if (!building || !tally.student(student.slot, DayRange{0, 0}))
      continue;  // this only asks whether the student counts
    const int grade = GradeLevelIndex(*student.summary);
    const auto sex = student.summary->Gender == 'M' ? &DayCounts::male : &DayCounts::female;
    for (int day = days.first; day <= days.last; ++day) {
      if (!isMemberDay(student.attendance->AttendanceValue[day]) || building->SpecialDaysGrid[day][grade] == NoSchool)
        continue;
      ++(counts[day].*sex)[grade];
      ++counts[day].all[grade];
    }
  }
  return counts;
}

std::vector<ListColumn<Row>> columns() {
  std::vector<ListColumn<Row>> all{{"", 7, Align::Left, [](const Row& row) { return row.day; }},
                                   {"", 5, Align::Right, [](const Row& row) { return row.sex; }}};
  for (int grade = 0; grade < std::ssize(GradeLevels); ++grade)
    all.push_back({gradeLabel(grade), 4, Align::Right,
                   [=](const Row& row) { return row.counts[grade] ? std::to_string(row.counts[grade]) : "."; }});
  all.push_back({"Total", 6, Align::Right,
                 [](const Row& row) { return std::to_string(std::reduce(row.counts.begin(), row.counts.end())); }});
  return all;
}
}  // namespace

void MembershipCountReport(const AttendanceReportOptions& options, const SchoolCalendar& calendar) {
  const std::optional<StudentRun> run = StudentRun::load(Rows::Attendance);
  const std::optional<AttendanceTally> tally = run ? AttendanceTally::load(options.tally(), &*run) : std::nullopt;
  if (!tally) return;
  const std::vector<DayCounts> counts = countMembers(*run, *tally, options.days());

  TableReport<Row> report(
      columns(),
      {.name = "Membership Count", .titles = {daysText(calendar, options.days()), codesText(options.tally().codes)}});
  for (int day = options.fromDay; day <= options.toDay; ++day) {
    const std::string monthAndDay = dateText(calendar, day).substr(0, 5);
    report.together([&] {
      report.add({Fmt("Day %d", day), "F", counts[day - 1].female});
      report.add({monthAndDay, "M", counts[day - 1].male});
      report.add({"", "Totals", counts[day - 1].all}, Bold);
    });
    report.gap();
  }
  report.preview();
}

}  // namespace attendance

void RunMembershipCount() {
  using namespace attendance;
  const auto calendar = loadCalendar();
  if (!calendar) return;
  const auto options = ReportByStudentDialog("Membership Count", AlsoAsk::Nothing, *calendar);
  if (options && LoadForReport()) MembershipCountReport(*options, *calendar);
}
