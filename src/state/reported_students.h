#pragma once
// Window: what the files of Iowa, South Dakota, Wisconsin and Nebraska begin with: their students, and the questions
// about them. If a result is false or empty, the user has canceled or has been told why.
#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "session/admin_info.h"
#include "session/school_calendar.h"
#include "students/records/student_records.h"
#include "students/runs/student_run.h"
#include "students/runs/student_selection.h"

namespace states {
struct Student : RunStudent {
  int buildingIndex;  // the building that the student attends, in BuildingTable; -1: none of them

  bool hasBuilding() const { return AdminInfoOfBuilding(buildingIndex) != nullptr; }
  const AdminInfoRecord& building() const;  // without one: what is open
  const SchoolDataRecord& school() const { return building().SchoolData; }
  int endOfYearDay() const { return school().YearCapture; }
};

// Checks the right to read state reporting. Then reads the students and the school data as other users last saved them.
bool beginReport();
bool mayChangeStateData();
std::optional<StudentRun> loadStudents(unsigned rows);
std::vector<Student> studentsAt(const StudentRun&, const std::vector<int>& recordNumbers);
std::vector<Student> reportedStudents(const StudentRun&);  // by record number

enum class Wanted { Reported, ActiveOnly };
std::vector<int> askStudents(Wanted);  // record numbers; students picked one by one are not filtered

// Asks for each open building whether its End of Year day is right. `calculated`: what depends on it.
bool confirmEndOfYearDays(const SchoolCalendar&, const char* calculated = "Attendance and Membership");

// Says that no file was made, because this school day of the student has no date.
void tellDayWithoutDate(const Student&, int day);

// What a file needs about a student, besides the state ID and the first day.
struct Needed {
  const char* name;
  bool (*isMissing)(const Student&);
};
// Call after the file is made. The students need their contacts and attendance.
void tellWhatIsMissing(const std::vector<Student>&, std::span<const Needed>);

// Course and grade numbers mean something different in each building. At a district login, `work` therefore runs once
// per building, as if that one were open, with its courses, grade values and students.
bool withCoursesOfEachBuilding(const std::vector<Student>&,
                               const std::function<void(const std::vector<Student>& ofBuilding)>& work);

// All students of the open building, or of the district.
bool lockOpenStudents();
bool updateEntryDates();  // Iowa
}  // namespace states
