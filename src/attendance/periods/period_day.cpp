#include "attendance/periods/period_day.h"

#include <algorithm>
#include <optional>

#include "attendance/period_to_daily.h"
#include "session/admin_info.h"
#include "session/district_rules.h"
#include "sql/lock_holder.h"

namespace periods {
namespace {
constexpr std::size_t MostStudentsOfADay = 600;

// None: the student is not in the open building.
std::optional<std::uint8_t> codeOf(const PeriodAttendanceRow& row, const SchoolCalendar& calendar) {
  AttendanceRec daily;
  if (!ConvertPeriodToDailyAttendance(row, row.DayNum - 1, daily, calendar)) return {};
  return hasMark(row) ? daily.AttendanceValue[row.DayNum - 1] : ComposeAttDayCode({});
}
}  // namespace

std::uint8_t attendByteOf(Mark mark) {
  if (mark == Pres) return 0;
  return PeriodMarked | (mark == AbsE || mark == AbsU ? PeriodAbsent : 0) |
         (mark == AbsE || mark == TdyE ? PeriodExcused : 0);
}

Mark markOf(std::uint8_t attend) {
  if (!(attend & PeriodMarked)) return Pres;
  if (attend & PeriodAbsent) return attend & PeriodExcused ? AbsE : AbsU;
  return attend & PeriodExcused ? TdyE : TdyU;
}

bool hasMark(const PeriodAttendanceRow& row) {
  return std::any_of(row.Attend.begin(), row.Attend.begin() + LastPeriodNumber + 1,
                     [](std::uint8_t attend) { return attend & PeriodMarked; });
}

Rc PeriodDay::fetch(SqlErrorList& e, int day, bool lock) {
  *this = {};
  day_ = static_cast<std::int16_t>(day);
  std::vector<MarkedDayRow> rows;
  const Rc rc = SqlFetchByDayNum_PeriodAttendance(e, rows, day_, lock);
  if (!SqlSucceeded(rc)) return rc;
  locked_ = lock;
  for (const MarkedDayRow& row : rows)
    if (row.Attend != PeriodAttendanceRow{}.Attend) {
      rows_[row.StuRefNum] = row;
      madeAsRead_[row.StuRefNum] = row.DayCode;
    }
  made_ = madeAsRead_;
  return rc;
}

Access PeriodDay::read(int day, bool lock) {
  SqlErrorList e;
  const Access access = ReadRows(e, lock, [&](bool locked) { return fetch(e, day, locked); });
  if (access == Access::Failed) DisplaySqlError("Error reading period attendance record.", e);
  return access;
}

PeriodAttendanceRow PeriodDay::rowOf(std::uint32_t stuRefNum) const {
  const auto found = rows_.find(stuRefNum);
  return found == rows_.end() ? PeriodAttendanceRow{day_, stuRefNum} : found->second;
}

bool PeriodDay::hasRoomFor(std::uint32_t stuRefNum) const {
  return rows_.size() < MostStudentsOfADay || rows_.contains(stuRefNum);
}

void PeriodDay::put(const PeriodAttendanceRow& row, From from, std::uint8_t stored, const SchoolCalendar& calendar) {
  const PeriodAttendanceRow before = rowOf(row.StuRefNum);
  if (from == From::Teacher && row == before) return;
  changed_.insert(row.StuRefNum);
  const PeriodAttendanceRow& asRead = asRead_.try_emplace(row.StuRefNum, before).first->second;
  if (row.Attend != PeriodAttendanceRow{}.Attend)
    rows_[row.StuRefNum] = row;
  else
    rows_.erase(row.StuRefNum);
  if (!District_ConvertsPeriodsToDays() || !isMemberDay(stored)) return;
  const std::optional<std::uint8_t> code = codeOf(row, calendar);
  if (!code) return;
  made_[row.StuRefNum] = ComposeAttDayCode(halvesOf(*code), 1);
  // Marks stored without their day's code go by the current reasons and cutoffs.
  const std::uint8_t madeBefore = madeAsRead_[row.StuRefNum];
  const Halves storedDay = halvesOf(stored);
  const bool isSame = halvesOf(*code) == storedDay;
  if (from == From::Teacher && halvesOf(madeBefore ? madeBefore : *codeOf(asRead, calendar)) != storedDay) {
    leftAlone_.erase(row.StuRefNum);
    if (!isSame) leftAlone_.insert(row.StuRefNum);
    return;
  }
  if (isSame)
    codes_.erase(row.StuRefNum);
  else
    codes_[row.StuRefNum] = ComposeAttDayCode(halvesOf(*code), stored);
}

Rc PeriodDay::write(SqlErrorList& e) const {
  if (!locked_) {
    AddProgramErrorToErrorList(e, "The Attendance record for this day is busy or locked.\n\n" +
                                      HeldText({names::PeriodAttendance, AllRecords, "the period attendance"}) + ".");
    return -1;
  }
  if (changed_.empty()) return 0;
  constexpr std::uint32_t placeholder = 0;
  std::vector<std::int64_t> students{placeholder};
  std::vector<MarkedDayRow> rows;
  for (const std::uint32_t student : changed_) {
    students.push_back(student);
    const auto made = made_.find(student);
    if (rows_.contains(student))
      rows.push_back({rows_.at(student), made == made_.end() ? std::uint8_t{} : made->second});
  }
  if (rows_.empty()) rows.push_back({{day_, placeholder}});
  std::vector<AttendanceDayRow> codes;
  for (const auto& [student, code] : codes_) codes.push_back({student, day_, code});
  AllOrNothing both;
  Rc rc = SqlWriteDays_Attendance(e, codes);
  if (SqlSucceeded(rc)) rc = SqlReplaceRows_PeriodAttendance(e, day_, students, rows);
  return SqlSucceeded(rc) ? both.commit(e) : rc;
}
}  // namespace periods
