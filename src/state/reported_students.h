#pragma once
// Window: what the files of Iowa, South Dakota, Wisconsin and Nebraska begin with: their students, and the questions
// about them. Whenever an answer is false or empty, the user has cancelled or has been told why.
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
  int buildingIndex;  // of the building where the student goes to school, in BuildingTable; -1: none of them

  bool hasBuilding() const { return AdminInfoOfBuilding(buildingIndex) != nullptr; }
  const AdminInfoRecord& building() const;  // without one: what is open
  const SchoolDataRecord& school() const { return building().SchoolData; }
  int endOfYearDay() const { return school().YearCapture; }
};

// Tests the right to read state reporting, and reads the students and the school data as other desks have left them.
bool beginReport();
bool mayChangeStateData();
std::optional<StudentRun> loadStudents(unsigned rows);
std::vector<Student> studentsAt(const StudentRun&, const std::vector<int>& recordNumbers);
std::vector<Student> reportedStudents(const StudentRun&);  // by record number

enum class Wanted { Reported, ActiveOnly };
std::vector<int> askStudents(Wanted);  // record numbers; students who are picked one by one are taken as they are

// Asks for each open building whether its last day is right. `calculated`: what depends on it.
bool confirmEndOfYearDays(const SchoolCalendar&, const char* calculated = "Attendance and Membership");

// For a file that needs the date of a student's school day, and is not made.
void tellDayWithoutDate(const Student&, int day);

// What a file needs of a student, beside the state ID and the first day.
struct Needed {
  const char* name;
  bool (*isMissing)(const Student&);
};
// After a file that was made all the same, of students with their contacts and attendance.
void tellWhatIsMissing(const std::vector<Student>&, std::span<const Needed>);

// Course numbers and grade numbers mean something else in each building. So at a district login `work` runs once for
// each of them, as if that one were open, with its courses and grade values loaded, and gets those who go there.
bool withCoursesOfEachBuilding(const std::vector<Student>&,
                               const std::function<void(const std::vector<Student>& ofBuilding)>& work);

// All students of the open building, or of the district.
bool lockOpenStudents();
bool updateEntryDates();  // Iowa
}  // namespace states
