// Enter Attendance from the keyboard, and the retroactive run over the high school's year.
#include "attendance/daily/enter_attendance_window.h"
#include "attendance/reasons/retroactive.h"
#include "bench.h"
#include "high_school.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "students/records/attendance_record.h"
#include "user.h"

namespace {
std::string entries;  // the keys for thirty students, who stay present on the last day

void prepare() {
  std::vector<AttendanceRec> records;
  if (!entries.empty() || !InMem_InitAttendanceMem(records)) return;
  for (int left = 30; const int n : StuIndex_BuildForGrade(AllGrades, true))
    if (records[n].AttendanceValue.back() == 0 && left-- > 0)
      entries += std::to_string(MemoryList[n].StudentID) + "\r0\r";
}

void enter(const std::string& typed) {
  const std::string keys = std::to_string(SchoolDayCount) + "\r" + typed;
  std::size_t next = 0;
  const BenchUser clerk([&] {
    if (next == keys.size()) return Dlg_Front()->reject();
    const char key = keys[next++];
    QKeyEvent press(QEvent::KeyPress, key == '\r' ? int{Qt::Key_Return} : key, Qt::NoModifier, QChar(key));
    QCoreApplication::sendEvent(Dlg_Front()->focusWidget(), &press);
  });
  EnterDailyAttendanceWin();
}

void dropBackups() {
  prepare();
  SqlErrorList e;
  std::vector<std::string> copies;
  SqlDefaultConnection.rows(e, "SHOW TABLES LIKE '" + names::Attendance.text() + "\\_%'", {},
                            [&](std::span<const Value> row) { copies.push_back(row[0].s); });
  for (const std::string& copy : copies) SqlDefaultConnection.run(e, "DROP TABLE " + SqlName(copy));
}

void retroactive() {
  const BenchUser clerk([] { Dlg_Front()->reject(); });
  RunRetroactiveAttendance(nullptr);
}

void copyLockAndRead() {
  const std::string days = SqlName(names::Attendance);
  bareLoop("CREATE TABLE " + SqlName(names::Attendance.text() + "_bare") + " SELECT * FROM " + days);
  bareLoop("SELECT COUNT(*) FROM " + days + " FOR UPDATE");
  bareLoop("SELECT * FROM " + days + " WHERE AttendanceValue<>0");
  bareTables({&names::PeriodAttendance});
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "attendance entry: opens and closes", .work = [] { enter(""); }, .before = prepare});
  cases.push_back({.name = "attendance entry: with 30 entries", .work = [] { enter(entries); }, .before = prepare});
  cases.push_back({"attendance entry: retroactive run", inHighSchool<retroactive>, inHighSchool<copyLockAndRead>,
                   dropBackups, dropBackups});
}
}  // namespace

const BenchCases announced{addCases};
