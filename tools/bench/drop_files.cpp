// Picking up a hundred teachers' files, each of which says that three students were present on the last school day.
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

void dropFiles() {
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
      record.set(6, 1, 'P');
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
  for (int teacher = 0; teacher < files; ++teacher) {
    bareLoop("START TRANSACTION");
    for (const int student : studentsOfFile(teacher))
      bareLoop(Fmt("SELECT * FROM %s WHERE StuRefNum=%u FOR UPDATE", SqlName(names::Attendance).c_str(),
                   StuRefNumOf(student)));
    bareLoop(Fmt("SELECT * FROM %s WHERE DayNum=255 FOR UPDATE", SqlName(names::PeriodAttendance).c_str()));
    bareLoop(Fmt("REPLACE INTO %s VALUES (255,%d,0,0,0,0)", SqlName(names::TeacherLunchCounts).c_str(), teacher));
    bareLoop(Fmt("REPLACE INTO %s VALUES (255,%d,0,'A')", SqlName(names::TeacherAttendanceCounts).c_str(), teacher));
    bareLoop("COMMIT");
  }
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"period attendance: 100 drop files", inHighSchool<ProcessClassroomAttendance>,
                   inHighSchool<lockAndWrite>, inHighSchool<dropFiles>});
}
}  // namespace

const BenchCases announced{addCases};
