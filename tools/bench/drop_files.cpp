// Picking up a hundred teachers' files, each of which says that three students were tardy on the last school day.
#include "attendance/periods/posting/drop_folder.h"
#include "bench.h"
#include "high_school.h"
#include "session/preferences.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "sql/names.h"
#include "sql/tables/Sql_Attendance.h"

namespace {
constexpr int files = 100, studentsInAFile = 3, folderAlias = 1200;

std::vector<int> studentsOfFile(int teacher) {
  static const std::vector<int> all = StuIndex_BuildForGrade(AllGrades, true);
  std::vector<int> students;
  for (int n = 0; n < studentsInAFile; ++n) students.push_back(all.at((teacher * studentsInAFile + n) % all.size()));
  return students;
}

void on(const TableName& table, const std::string& verb, const std::string& rest) {
  bareLoop(verb + " " + SqlName(table) + rest);
}

void clearDay() {
  on(names::Attendance, "UPDATE",
     " JOIN " + SqlName(names::PeriodAttendance) +
         " USING (StuRefNum) SET AttendanceValue=0 WHERE DayNum=255 AND DayNumber=255 AND AttendanceValue<128");
  on(names::PeriodAttendance, "DELETE FROM", " WHERE DayNum=255");
  on(names::TeacherAttendanceCounts, "DELETE FROM", " WHERE DayNumber=255");
  on(names::TeacherLunchCounts, "DELETE FROM", " WHERE DayNumber=255");
}

void dropFiles() {
  clearDay();
  SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
  const fs::path folder = File_GetPrefsFolder() / "measured drop folder";
  fs::create_directories(folder);
  OpenResourceFile.open(folder / "folders");
  OpenResourceFile.set(folderAlias, folder);
  for (int teacher = 0; teacher < files; ++teacher) {
    std::string bytes;
    for (const int student : studentsOfFile(teacher)) {
      ByteImage record(std::string(20, '\0'), true);
      record.set(0, 2, SchoolDayCount);
      record.set(4, 2, student);
      record.set(6, 1, 'T');
      record.set(8, 2, teacher);
      record.set(10, 1, 'A');
      bytes += record.bytes();
    }
    const fs::path file = folder / Fmt("%03dteacher%d.ca7", LoggedInBuilding(), teacher);
    File_Replace(file, bytes);
    fs::last_write_time(file, fs::last_write_time(file) - std::chrono::minutes(1));
  }
}

void lockAndWrite() {
  bareLoop("SELECT StuRefNum,StudentID,LastName,FirstName FROM " + SqlName(names::Students));
  for (int teacher = 0; teacher < files; ++teacher) {
    std::string students, marks, codes, received;
    for (const int student : studentsOfFile(teacher)) {
      Str_AppendTo(students, ",", std::to_string(StuRefNumOf(student)));
      Str_AppendTo(codes, ",", Fmt("(%u,255,72)", StuRefNumOf(student)));
      Str_AppendTo(marks, ",", Fmt("(255,%u,128,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0)", StuRefNumOf(student)));
    }
    for (int period = 0; period < 9; ++period) Str_AppendTo(received, ",", Fmt("(255,%d,%d,'A')", teacher, period));
    const std::string ofTeacher = Fmt(" WHERE DayNumber=255 AND TeacherNum=%d", teacher);
    bareLoop("START TRANSACTION");
    on(names::Attendance, "SELECT * FROM", " WHERE DayNumber=255 AND StuRefNum IN (" + students + ") FOR UPDATE");
    on(names::PeriodAttendance, "SELECT * FROM", " WHERE DayNum=255 FOR UPDATE");
    on(names::TeacherAttendanceCounts, "SELECT * FROM", ofTeacher);
    on(names::TeacherLunchCounts, "SELECT * FROM", ofTeacher);
    on(names::TeacherAttendanceCounts, "REPLACE INTO", " VALUES " + received);
    on(names::TeacherLunchCounts, "REPLACE INTO", Fmt(" VALUES (255,%d,0,0,0,0)", teacher));
    on(names::PeriodAttendance, "REPLACE INTO", " VALUES " + marks);
    on(names::Attendance, "REPLACE INTO", " VALUES " + codes);
    bareLoop("COMMIT");
  }
  constexpr int ticksOfDone = 20;  // for which the command shows "Done."
  Sys_WaitTicks(ticksOfDone);
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"period attendance: 100 drop files", inHighSchool<ProcessClassroomAttendance>,
                   inHighSchool<lockAndWrite>, inHighSchool<dropFiles>, inHighSchool<clearDay>});
}
}  // namespace

const BenchCases announced{addCases};
