#include "attendance/reports/attendance_totals.h"

#include <map>
#include <set>

#include "attendance/reports/report_parts.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"

namespace attendance {
namespace {
struct Sums {
  int pupils = 0;  // students with any membership
  TallyRow days{};

  double present() const { return days[TallyOf::DaysPresent]; }
  double membership() const { return present() + days[TallyOf::DaysAbsent]; }
  void add(const Sums& more) {
    pupils += more.pupils;
    for (std::size_t n = 0; n < days.size(); ++n) days[n] += more.days[n];
  }
};

struct BySex {
  Sums male, female, both;  // male: all who are not "F"

  void add(const StudentSummaryRecord& student, const Sums& sums) {
    (student.Gender == 'F' ? female : male).add(sums);
    both.add(sums);
  }
};

struct GradeOfBuilding {
  int gradeRow, buildingIndex;
  auto operator<=>(const GradeOfBuilding&) const = default;
};

struct Totals {
  std::map<GradeOfBuilding, BySex> grades;
  BySex all;
};

Totals TallyAttendanceByEthnicGrade(const AttendanceTally& tally) {
  Totals totals;
  for (int recordNumber = 1; recordNumber < std::ssize(MemoryList); ++recordNumber) {
    const std::optional<StudentFigures> figures = tally.student(recordNumber);
    if (!figures) continue;
    const Sums own{1, figures->values};
    if (own.membership() <= 0) continue;
    const StudentSummaryRecord& student = MemoryList[recordNumber];
    totals.grades[{figures->gradeRow, BuildingIndexOfNumber(student.DbBuildingNumber)}].add(student, own);
    totals.all.add(student, own);
  }
  return totals;
}

double schoolDaysOf(GradeOfBuilding grade, DayRange days) {
  const SpecialDayCounts special = TallySpecialDaysByBuildingGrade(grade.buildingIndex, grade.gradeRow, days);
  return days.last - days.first + 1 - special.noSchool - special.halfDays / 2.0;
}

struct Row {
  std::string grade, sex;
  Sums sums;
  std::optional<double> schoolDays;  // none: they differ among the grades that are summed
};

template <std::size_t Which>
std::string daysOf(const Row& row) {
  return Fmt("%.1f", row.sums.days[Which]);
}
std::string perSchoolDay(double days, const Row& row) {
  return row.schoolDays ? Fmt("%.2f", days / *row.schoolDays) : "";
}

const std::vector<ListColumn<Row>> columns{
    {"Grade", 5, Align::Right, [](const Row& row) { return row.grade; }},
    {"", 3, Align::Left, [](const Row& row) { return row.sex; }},
    {"# Days", 7, Align::Right, [](const Row& row) { return Fmt("%.1f", row.schoolDays.value_or(0)); }},
    {"Pupil\nCount", 8, Align::Right, [](const Row& row) { return std::to_string(row.sums.pupils); }},
    {"Member", 10, Align::Right, [](const Row& row) { return Fmt("%.1f", row.sums.membership()); }},
    {"Attend", 10, Align::Right, daysOf<TallyOf::DaysPresent>},
    {"Exc", 8, Align::Right, daysOf<TallyOf::DaysAbsentExc>, "Absent"},
    {"Unx", 8, Align::Right, daysOf<TallyOf::DaysAbsentUnx>, "Absent"},
    {"Total", 8, Align::Right, daysOf<TallyOf::DaysAbsent>, "Absent"},
    {"ADA", 9, Align::Right, [](const Row& row) { return perSchoolDay(row.sums.present(), row); }},
    {"% Att", 8, Align::Right,
     [](const Row& row) { return Fmt("%.2f", row.sums.present() / row.sums.membership() * 100); }},
    {"ADM", 9, Align::Right, [](const Row& row) { return perSchoolDay(row.sums.membership(), row); }}};

void addGrade(TableReport<Row>& report, GradeOfBuilding grade, const BySex& sums, double schoolDays) {
  const std::string label = gradeLabel(grade.gradeRow);
  if (Login_IsDistrictLevel()) report.heading(BuildingTable[grade.buildingIndex].Name.str());
  report.together([&] {
    if (sums.male.pupils) report.add({label, "M", sums.male, schoolDays});
    if (sums.female.pupils) report.add({label, "F", sums.female, schoolDays});
    report.add({label, "Tot", sums.both, schoolDays}, Bold);
  });
  report.gap();
}

void addTotals(TableReport<Row>& report, const BySex& sums, std::optional<double> commonSchoolDays) {
  constexpr int labelColumns = 3;  // the days are not summed
  report.heading("");
  report.rule();
  if (sums.male.pupils) report.total("Totals M", labelColumns, {.sums = sums.male, .schoolDays = commonSchoolDays});
  if (sums.female.pupils) report.total("Totals F", labelColumns, {.sums = sums.female, .schoolDays = commonSchoolDays});
  if (sums.both.pupils) report.total("Total", labelColumns, {.sums = sums.both, .schoolDays = commonSchoolDays});
}
}  // namespace

void AttendanceTotalsReport(const AttendanceReportOptions& options, const SchoolCalendar& calendar) {
  const std::optional<AttendanceTally> tally = AttendanceTally::load(options.tally());
  if (!tally) return;
  const Totals totals = TallyAttendanceByEthnicGrade(*tally);

  const std::string group =
      options.ethnicChoice == 1 ? "All Ethnic Groups" : Fmt("Ethnic Group #%d", options.ethnicChoice - 1);
  const ReportLine daysAndGroup{{daysText(calendar, options.days())}, {group, 0, Align::Right}};
  TableReport<Row> report(columns,
                          {.name = "Attendance Totals", .titles = {daysAndGroup, codesText(options.tally().codes)}});
  std::set<double> schoolDays;
  for (const auto& [grade, sums] : totals.grades) {
    const double days = schoolDaysOf(grade, options.days());
    schoolDays.insert(days);
    addGrade(report, grade, sums, days);
  }
  addTotals(report, totals.all, schoolDays.size() == 1 ? std::optional(*schoolDays.begin()) : std::nullopt);
  report.preview();
}

}  // namespace attendance

void RunAttendanceTotals() {
  using namespace attendance;
  const auto calendar = loadCalendar();
  if (!calendar) return;
  const auto options = ReportByStudentDialog("Attendance Totals", AlsoAsk::Ethnicity, *calendar);
  if (options && LoadForReport()) AttendanceTotalsReport(*options, *calendar);
}
