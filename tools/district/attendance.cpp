// A year of attendance, so that a report for today has something to show on any day: who came and left, who was ill,
// who overslept, and days without school.
#include <algorithm>

#include "sample.h"
#include "session/codes/entry_codes.h"
#include "sql/names.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_SysInfo.h"
#include "students/records/attendance_record.h"

namespace {
SpecialDaysGrid specialDays(const School& school, std::size_t lastDay) {
  SpecialDaysGrid grid{};
  constexpr std::size_t kindergartens = 7, seniors = 18;
  for (const std::size_t day : {0, 1})  // kindergartners begin later
    for (std::size_t column = 0; column < kindergartens; ++column) grid[day][column] = 3;
  for (const std::size_t day : {44, 88, 131}) grid[day].fill(2);  // conferences with parents, after each quarter
  if (school.highest < 9) grid[60].fill(3);                       // teachers' workshop
  grid[72].fill(1);                                               // snow
  for (std::size_t day = lastDay - 4; day < lastDay; ++day) grid[day][seniors] = 3;
  return grid;
}

class Attendance {
 public:
  Attendance(Random& random, AttendanceRec& record, int days) : random_(random), record_(record), days_(days) {}

  // Follows the student's history: each enrollment change gets its code, and days outside are nonmember days.
  void enroll(const std::vector<EnrollmentHistoryRecord>& history, const std::vector<Seconds1904>& calendar) {
    std::size_t codes = 0;
    const auto change = [&](int code) { record_.AttCodes[codes++] = static_cast<std::uint8_t>(code); };
    record_.AttendanceValue.fill(NonmemberDay);
    for (const EnrollmentHistoryRecord& stay : history) {
      const auto first = std::ranges::lower_bound(calendar, stay.EntryDate) - calendar.begin();
      const auto end = stay.ExitDate ? std::ranges::upper_bound(calendar, stay.ExitDate) - calendar.begin()
                                     : std::ptrdiff_t{SchoolDayCount};
      std::fill(record_.AttendanceValue.begin() + first, record_.AttendanceValue.begin() + end, 0);
      if (first > 0) change(200 + (codes ? 24 : EntryCodeOfNewStudents().standardCode()));
      if (stay.ExitDate) change(100 + WithdrawalCode().standardCode());
    }
  }

  void live() {
    const bool oversleeps = random_.percent(5), truant = random_.percent(2);
    if (random_.percent(4)) miss(random_.below(days_), 5, AbsE);  // a trip
    for (int day = 0; day < days_; ++day) {
      const int winter = day > 55 && day < 120 ? 2 : 1, dice = random_.below(1000);
      const auto happens = [dice](int from, int perMille) { return dice >= from && dice < from + perMille; };
      if (happens(0, 12 * winter))
        miss(day, random_.from(1, random_.percent(80) ? 2 : 5), AbsE);  // an illness
      else if (happens(100, 6))
        mark(day, random_.percent(50) ? Halves{AbsE, Pres} : Halves{Pres, AbsE});  // the dentist
      else if (happens(200, oversleeps ? 90 : 4))
        mark(day, {random_.percent(60) ? TdyU : TdyE, Pres});
      else if (happens(400, truant ? 60 : 1))
        mark(day, random_.percent(50) ? Halves{AbsU, AbsU} : Halves{Pres, AbsU});
    }
  }

 private:
  void mark(int day, Halves halves) {
    if (day >= days_) return;
    std::uint8_t& code = record_.AttendanceValue[static_cast<std::size_t>(day)];
    if (code == 0) code = ComposeAttDayCode(halves);
  }
  void miss(int first, int days, Mark why) {
    if (days > 1 && random_.percent(20)) mark(first++, {Pres, why});  // sent home at noon
    for (int day = first; day < first + days; ++day) mark(day, {why, why});
  }

  Random& random_;
  AttendanceRec& record_;
  int days_;
};

// Turns a day's mark into marks for its classes. Reasons are those of the sample's schools.
PeriodAttendanceRow periodsOf(Halves day, std::uint32_t student) {
  constexpr std::size_t noon = 5, evening = 8;
  constexpr std::uint8_t illness = 1, dentist = 3, busLate = 9, overslept = 10, noneGiven = 0;
  PeriodAttendanceRow row{.StuRefNum = student};
  for (std::size_t period = 1; period < evening; ++period) {
    const auto mark = [&](int how, std::uint8_t reason) {
      row.Attend[period] = static_cast<std::uint8_t>(PeriodMarked | how), row.Reason[period] = reason;
    };
    const Mark half = period < noon ? day.am : day.pm;
    if (half == AbsE) mark(PeriodAbsent | PeriodExcused, day.am == day.pm ? illness : dentist);
    if (half == AbsU) mark(PeriodAbsent, noneGiven);
    if (half == TdyE && period == 1) mark(PeriodExcused, busLate);
    if (half == TdyU && period == 1) mark(0, overslept);
  }
  return row;
}

bool classesMissed(Sample& sample, const School& school, std::unordered_map<std::uint32_t, AttendanceRec>& records) {
  RegisterBuildingTables(school.number, sample.order.year);
  const std::vector<int> students = Sample_StudentsOf(sample, school);
  AllOrNothing writing;
  for (std::size_t day = 0; day < sample.days.size(); ++day) {
    std::vector<PeriodAttendanceRow> rows;
    for (const int n : students) {
      const std::uint32_t student = sample.students[static_cast<std::size_t>(n)].StuRefNum;
      const std::uint8_t code = records[student].AttendanceValue[day];
      if (code != 0 && code != NonmemberDay) rows.push_back(periodsOf(halvesOf(code), student));
    }
    if (!SqlSucceeded(SqlWriteDay_PeriodAttendance(sample.errors, static_cast<std::int16_t>(day), rows))) return false;
  }
  return SqlSucceeded(writing.commit(sample.errors));
}
}  // namespace

static bool addAttendance(Sample& sample) {
  SqlErrorList& e = sample.errors;
  for (const School& school : sample.schools) {
    RegisterSysInfoTables(school.number, sample.order.year);
    if (!SqlSucceeded(SaveAll_SysInfo_SpecialAtt(e, specialDays(school, sample.days.size())))) return false;
  }
  ByStuRefNum<EnrollmentHistoryRecord> histories;
  if (!SqlSucceeded(SqlFetchAll_EnrollmentHistoryV3(e, histories))) return false;
  std::unordered_map<std::uint32_t, AttendanceRec> records;
  for (std::size_t n = 1; n < sample.students.size(); ++n) {
    const std::uint32_t student = sample.students[n].StuRefNum;
    Attendance year(sample.random, records[student], static_cast<int>(sample.days.size()));
    year.enroll(histories[student], sample.days);
    year.live();
  }
  for (const School& school : sample.schools)
    if (!classesMissed(sample, school, records)) return false;
  return SqlSucceeded(SqlWriteStudents_Attendance(e, records));
}

const SampleStep step{"attendance", {"schedules"}, addAttendance};
