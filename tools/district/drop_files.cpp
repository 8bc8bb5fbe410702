// What teachers have reported, and what a few high school teachers have left in the folder "Attendance Drop".
#include "platform/files.h"
#include "sample.h"
#include "sql/names.h"
#include "sql/table.h"
#include "sql/tables/Sql_SysInfo.h"

namespace {
constexpr int teachersWithFiles = 3, studentsInAFile = 4, day = 91;

bool hasFiles(const School& school) { return school.highest >= 9; }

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

bool addTeacherCounts(Sample& sample, const School& school) {
  constexpr int periods = 9, lastTaught = 7;
  RegisterSysInfoTables(school.number, sample.order.year);
  RegisterBuildingTables(school.number, sample.order.year);
  TeacherRoomTables staff;
  if (!SqlSucceeded(SqlLoadAll_SysInfo_Teachers(sample.errors, staff, 0))) return false;
  std::vector<TableCore::Values> lunches, received;
  const auto upTo = [&](int most) { return Arg(sample.random.from(0, most)); };
  for (int number = 1; number <= std::ssize(sample.days); ++number)
    for (int teacher = 0; teacher < std::ssize(staff.TeacherDemographics); ++teacher) {
      const bool stillInTheFolder = hasFiles(school) && number == day && teacher >= 1 && teacher <= teachersWithFiles;
      if (staff.TeacherDemographics[teacher].LastName.empty() || stillInTheFolder) continue;
      lunches.push_back({Arg(number), Arg(teacher), upTo(20), upTo(6), upTo(3), Arg(0)});
      for (int period = 0; period < periods; ++period) {
        const bool taught = period > 0 && period <= lastTaught && (teacher + period) % lastTaught;
        received.push_back({Arg(number), Arg(teacher), Arg(period), Arg(taught ? 'A' : 0)});
      }
    }
  return SqlSucceeded(TableOf(names::TeacherLunchCounts)->insertValues(sample.errors, lunches)) &&
         SqlSucceeded(TableOf(names::TeacherAttendanceCounts)->insertValues(sample.errors, received));
}

bool addDropFiles(Sample& sample) {
  for (const School& school : sample.schools) {
    if (!addTeacherCounts(sample, school)) return false;
    const std::vector<int> students = Sample_StudentsOf(sample, school);
    if (!hasFiles(school) || students.empty() || sample.order.settings.empty()) continue;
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
