#pragma once
// The two formats of the files that teachers' programs leave in the attendance drop folder.
#include <set>
#include <string>
#include <vector>

#include "session/school_calendar.h"
#include "students/records/attendance_record.h"

namespace periods {
struct DropFilePacket {
  enum : char { Attendance = 'A', LunchCounts = 'L', AllPresent = 'P' };
  int day = 0, period = 0, recordNumber = 0, teacher = 0;
  char type = Attendance;
  Mark mark = Pres;
  std::uint8_t reason = 0;
  std::array<std::int16_t, 4> counts{};
};

struct DropFile {
  std::string name;
  std::vector<DropFilePacket> packets = {};
  std::vector<std::string> messages = {};  // for the user, once nothing is locked anymore
  bool whole = true;                       // nothing in it was passed over
  std::set<std::uint32_t> leftAlone = {};  // students with a day that the office had set

  void passOver(std::string why);
};

void ReadCa7Packets(const std::string& bytes, DropFile&);
void ImportAttendanceTextFile(const std::string& bytes, const SchoolCalendar&, DropFile&);
}  // namespace periods
