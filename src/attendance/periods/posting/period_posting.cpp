#include "attendance/periods/posting/period_posting.h"

#include "attendance/periods/period_day.h"
#include "attendance/periods/teacher_counts.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"

namespace periods {
namespace {
using Group = std::vector<DropFilePacket>;  // of one teacher and day; its first packet says what all of them are
using Groups = std::map<int, Group>;        // by teacher

bool isPeriod(int period) { return period >= 0 && period < SlotCount; }

std::uint32_t studentOf(const DropFilePacket& packet) {  // 0: none of this building
  return MemList_IsValidIndex(packet.recordNumber) && IsActiveStudentInBuilding(MemoryList[packet.recordNumber])
             ? StuRefNumOf(packet.recordNumber)
             : 0;
}

class DayPoster {
 public:
  DayPoster(int day, DropFile& file, const SchoolCalendar& calendar) : day_(day), file_(file), calendar_(calendar) {}

  bool post(const Groups& groups, IfHeld ifHeld) {
    AllOrNothing posting;
    if (!lock(groups, ifHeld)) return false;
    auto sent = ReadTeacherLunchCounts(day_);  // the day's lock covers them
    if (!sent) return false;
    for (const auto& [teacher, group] : groups)
      if (!postGroup(teacher, group, (*sent)[teacher])) return false;
    SqlErrorList e;
    if (SqlSucceeded(marks_.write(e)) && SqlSucceeded(posting.commit(e))) {
      file_.leftAlone.insert(marks_.leftAlone().begin(), marks_.leftAlone().end());
      return true;
    }
    DisplaySqlError("There was a problem updating the period attendance information.", e);
    return false;
  }

 private:
  // Locks only the file's students, so that a window that is open on another one holds nothing up.
  bool lock(const Groups& groups, IfHeld ifHeld) {
    for (const auto& [teacher, group] : groups)
      for (const DropFilePacket& packet : group)
        if (group.front().type == DropFilePacket::Attendance && studentOf(packet)) daily_[studentOf(packet)];
    const auto fetch = [&](SqlErrorList& e) {
      const Rc rc = SqlLockDay_Attendance(e, static_cast<std::int16_t>(day_), daily_);
      return SqlSucceeded(rc) ? marks_.fetch(e, day_, true) : rc;
    };
    constexpr const char* error = "Error reading period attendance record.";
    if (ifHeld == IfHeld::Wait)
      return SqlWaitForStudents(names::Attendance, Fmt(" WHERE DayNumber=%d", day_), fetch,
                                Fmt("Waiting to lock the Attendance for day #%d.", day_), error);
    const NoLockWait atOnce;
    SqlErrorList e;
    if (SqlSucceeded(SqlLockRows(e, fetch))) return true;
    if (SqlStateToErrorCode(e) != SqlCode::Held) DisplaySqlError(error, e);
    return false;
  }

  bool postGroup(int teacher, const Group& group, TeacherLunchCountRec& sent) {
    const DropFilePacket& first = group.front();
    if (first.period < 0 && first.type != DropFilePacket::LunchCounts) return true;
    switch (first.type) {
      case DropFilePacket::Attendance: postAttendance(group, sent); break;
      case DropFilePacket::LunchCounts: postLunchCounts(first, sent); break;
      case DropFilePacket::AllPresent:
        if (isPeriod(first.period)) sent.Periods[first.period] = DropFilePacket::AllPresent;
        break;
      default:
        file_.passOver(Fmt("A drop folder packet had an unknown data type '%c'.  It will not be processed.",
                           first.type >= ' ' ? first.type : '?'));
        return true;
    }
    return WriteTeacherLunchCounts(day_, teacher, sent);
  }

  static void postLunchCounts(const DropFilePacket& packet, TeacherLunchCountRec& sent) {
    constexpr int most = 9999;
    for (std::size_t n = 0; n < sent.Counts.size(); ++n)
      if (packet.counts[n] >= 0 && packet.counts[n] <= most) sent.Counts[n] = packet.counts[n];
  }

  void postAttendance(const Group& group, TeacherLunchCountRec& sent) {
    for (const DropFilePacket& packet : group) {
      const std::uint32_t student = studentOf(packet);
      if (!student || !isPeriod(packet.period)) {
        file_.passOver(
            Fmt("Some attendance from the file '%s' was unable to be read and was thus skipped.", file_.name.c_str()));
        continue;
      }
      const std::uint8_t daily = daily_.at(student);
      if (!isMemberDay(daily)) continue;
      if (!marks_.hasRoomFor(student)) return file_.passOver(NoMoreRoomText);
      sent.Periods[packet.period] = DropFilePacket::Attendance;
      PeriodAttendanceRow row = marks_.rowOf(student);
      if (row.Reason[packet.period]) continue;  // the office knows better
      row.Attend[packet.period] = attendByteOf(packet.mark);
      row.Reason[packet.period] = packet.mark == Pres ? 0 : packet.reason;
      marks_.put(row, PeriodDay::From::Teacher, daily, calendar_);
    }
  }

  const int day_;
  DropFile& file_;
  const SchoolCalendar& calendar_;
  std::map<std::uint32_t, std::uint8_t> daily_;  // the day's codes, by StuRefNum
  PeriodDay marks_;
};
}  // namespace

bool PostDropFile(DropFile& file, const SchoolCalendar& calendar, IfHeld ifHeld) {
  std::map<int, Groups> days;
  for (const DropFilePacket& packet : file.packets) days[packet.day][packet.teacher].push_back(packet);
  for (const auto& [day, groups] : days) {
    if (day < 1 || day > SchoolDayCount)
      file.passOver(Fmt("Unable to read the attendance file '%s'.  It will be skipped.", file.name.c_str()));
    else if (!DayPoster(day, file, calendar).post(groups, ifHeld))
      return false;
  }
  return true;
}
}  // namespace periods
