// What a few teachers of the high school have left in the folder "Attendance Drop", and the names of lunch counts.
#include "platform/files.h"
#include "sample.h"
#include "sql/names.h"
#include "sql/tables/Sql_SysInfo.h"

namespace {
constexpr int teachersWithFiles = 3, studentsInAFile = 4, day = 91;

std::string marksOf(Sample& sample, const std::vector<int>& students, int teacher) {
  std::string lines;
  for (int n = 0; n < studentsInAFile; ++n) {
    const StudentsRow& s = sample.students[students[(teacher * studentsInAFile + n) % students.size()]];
    lines += Fmt("%d\t%s\t%s\t%s\t%d\t%d\t%s\t0\r\n", s.StudentID, s.LastName.c_str(), s.FirstName.c_str(),
                 Date_ToText(sample.days[day - 1]).c_str(), teacher, teacher, n ? "A\tE" : "T\tU");
  }
  return lines;
}

std::string lunchCountsOf(int teacher) {
  ByteImage record(std::string(20, '\0'), true);
  record.set(0, 2, day);
  record.set(8, 2, teacher);
  record.set(10, 1, 'L');
  record.set(12, 2, 12 + teacher);
  record.set(14, 2, teacher);
  return record.bytes();
}

bool addDropFiles(Sample& sample) {
  for (const School& school : sample.schools) {
    RegisterSysInfoTables(school.number, sample.order.year);
    if (!SqlSucceeded(SqlWriteAll_SysInfo_LunchCounts(sample.errors, {2, {"Hot lunch", "Salad"}}))) return false;
    const std::vector<int> students = Sample_StudentsOf(sample, school);
    if (school.highest < 9 || students.empty() || sample.order.settings.empty()) continue;
    const fs::path folder = sample.order.settings / "Attendance Drop";
    std::error_code ignored;  // writing then fails, and says why
    fs::create_directories(folder, ignored);
    for (int teacher = 1; teacher <= teachersWithFiles; ++teacher) {
      const std::string name = Fmt("%03dteacher%d", school.number, teacher);
      if (!File_ReportOSError(File_Replace(folder / (name + ".tat"), marksOf(sample, students, teacher))) ||
          !File_ReportOSError(File_Replace(folder / (name + ".ca7"), lunchCountsOf(teacher))))
        return false;
    }
  }
  return true;
}
}  // namespace

const SampleStep step{"drop files", {"attendance"}, addDropFiles};
