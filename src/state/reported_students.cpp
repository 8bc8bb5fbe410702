#include "state/reported_students.h"

#include <utility>

#include "grades/gpa/gpa.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/login.h"
#include "session/rights.h"
#include "session/school_data.h"
#include "session/student_index.h"
#include "sql/other_tables.h"
#include "state/select_students_dialog.h"
#include "students/records/enrollment_history.h"
#include "students/state_values.h"
#include "students/student_values.h"

namespace states {
namespace {
// Only for a district login.
class AsIfOpen {
 public:
  explicit AsIfOpen(int buildingIndex)
      : tables_(CurrentSchoolYear, BuildingNumberAt(buildingIndex)),
        number_(std::exchange(LoggedInBuildingText, std::to_string(BuildingNumberAt(buildingIndex)))),
        settings_(std::exchange(CurrentAdminInfo, AdminInfoOfBuilding(buildingIndex))) {
    BuildingSelectedFlags[0] = 0;
  }
  ~AsIfOpen() {
    BuildingSelectedFlags[0] = 1;
    LoggedInBuildingText = number_;
    CurrentAdminInfo = settings_;
  }

 private:
  OtherTables tables_;
  std::string number_;
  AdminInfoRecord* settings_;
};

LockedStudents openStudents() { return LoggedInBuilding() ? LockedStudents::Building : LockedStudents::All; }

Student withBuilding(const RunStudent& student) {
  return {student, BuildingIndexOfNumber(student.summary->DbBuildingNumber)};
}
}  // namespace

const AdminInfoRecord& Student::building() const {
  return hasBuilding() ? *AdminInfoOfBuilding(buildingIndex) : *CurrentAdminInfo;
}

bool beginReport() { return MayRead(Right::StateReporting) && MemList_Follow() && ReadSysInfoSchoolData(); }

bool mayChangeStateData() {
  if (MayChange(Right::StateReporting)) return true;
  Alert_ReadOnlyRights();
  return false;
}

std::optional<StudentRun> loadStudents(unsigned rows) {
  const Progress progress("Reading student data...", 1);
  return MemList_Follow() ? StudentRun::load(rows) : std::nullopt;
}

std::vector<Student> studentsAt(const StudentRun& run, const std::vector<int>& recordNumbers) {
  std::vector<Student> students;
  for (const int n : recordNumbers) students.push_back(withBuilding(run.at(n)));
  return students;
}

std::vector<Student> reportedStudents(const StudentRun& run) {
  std::vector<Student> students;
  for (const RunStudent& student : run.students(Who::Marss)) students.push_back(withBuilding(student));
  return students;
}

std::vector<int> askStudents(Wanted wanted) {
  StudentSelection selection{.members = wanted == Wanted::ActiveOnly, .reported = true, .keepOrder = true};
  return SelectStudentsDialog(selection) ? SelectStudents(selection) : std::vector<int>();
}

bool confirmEndOfYearDays(const SchoolCalendar& calendar, const char* calculated) {
  for (int index = 1; index < BuildingCount; ++index) {
    const AdminInfoRecord* building = AdminInfoOfBuilding(index);
    if (!building) continue;
    const int day = building->SchoolData.YearCapture;
    const std::string whose = Login_IsDistrictLevel() ? BuildingTable[index].Name.str() + ":\n" : "";
    if (!calendar.date(day)) {
      WarningBox(
          whose +
          "Please edit the End of Year date on the Edit School Data screen under the Edit menu to be a valid day "
          "this year." +
          (whose.empty() ? "" : "\n\nOpen that building to do so."));
      return false;
    }
    const std::string question =
        Fmt("Your End of Year day number is set to Day # %d %s.  Student %s will be calculated using this day number.  "
            "Use the EDIT->EDIT SCHOOL DATA screen to edit it.\n\nIs the day number correct?",
            day, calendar.text(day, 3).c_str(), calculated);
    if (Alert_Question(Alert::YesNo, {whose + question}) != Answer::Yes) return false;
  }
  return true;
}

void tellDayWithoutDate(const Student& student, int day) {
  WarningBox(
      Fmt("The file needs the date of day %d for %s (#%d), but that day has no date. Enter it in Attendance - Day - "
          "Day Names, or correct the student's enrollment. No file was created.",
          day, FormatStudentName_LastFirst(*student.summary).c_str(), student.summary->StudentID));
}

void tellWhatIsMissing(const std::vector<Student>& students, std::span<const Needed> needed) {
  constexpr int mostNamed = 10;
  const auto calendar = SchoolCalendar::load();
  if (!calendar) return;
  std::string names;
  int count = 0;
  for (const Student& s : students) {
    std::string missing = StateIdText(*s.summary).empty() ? "state ID" : "";
    Str_AppendTo(missing, ", ", MissingFirstDay(*s.contacts, *s.attendance, *calendar));
    for (const Needed& each : needed)
      if (each.isMissing(s)) Str_AppendTo(missing, ", ", each.name);
    if (missing.empty() || ++count > mostNamed) continue;
    names +=
        Fmt("\n%s (#%d): %s", FormatStudentName_LastFirst(*s.summary).c_str(), s.summary->StudentID, missing.c_str());
  }
  if (count > mostNamed) names += Fmt("\nand %d more", count - mostNamed);
  if (count)
    WarningBox(
        "These students lack data that the state needs. Enter it in Edit Student Data, or a first day in Add Student, "
        "and export again.\n" +
        names);
}

bool withCoursesOfEachBuilding(const std::vector<Student>& students,
                               const std::function<void(const std::vector<Student>& ofBuilding)>& work) {
  const auto loadAndWork = [&] {
    if (!LoadGradingTables()) return false;
    std::vector<Student> ofBuilding = students;
    std::erase_if(ofBuilding, [](const Student& s) { return !IsActiveStudentInBuilding(*s.summary); });
    work(ofBuilding);
    return true;
  };
  if (Login_IsOneSchool()) return loadAndWork();
  for (int index = 1; index < BuildingCount; ++index) {
    if (!AdminInfoOfBuilding(index)) continue;
    const AsIfOpen building(index);
    if (!loadAndWork()) return false;
  }
  return true;
}

bool lockOpenStudents() { return LockStudentRecords(true, openStudents(), LoggedInBuilding()); }
bool updateEntryDates() { return UpdateEnrollmentHistoryEntryDates(true, openStudents(), LoggedInBuilding()); }
}  // namespace states
