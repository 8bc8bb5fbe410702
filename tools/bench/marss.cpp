// Minnesota's high school at the end of the year: Calculate Attendance, and the two MARSS files.
#include <cstdlib>

#include "bench.h"
#include "high_school.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/school_data.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "state/minnesota/calculation/calculate_attendance.h"
#include "state/minnesota/capture/marss_files.h"

namespace {
void readForLines() {
  bareLoop("SELECT StuRefNum,DayNumber,AttendanceValue FROM " + SqlName(names::Attendance) +
           " WHERE AttendanceValue<>0");
  bareTables({&names::AttCodes, &names::AttLastLocation, &names::Students, &names::Marss});
}

void readForFiles() {
  readForLines();
  bareTables({&names::Contacts, &names::StuContactRef, &names::StuContactRefOther});
}

void forgetDays() {  // so that every line is written again
  SqlErrorList errors;
  SqlDefaultConnection.run(errors, "UPDATE " + SqlName(names::Marss) + " SET MembershipDays=0");
}

void calculate() {
  if (!marss::calculateAllStudents()) std::exit(1);
}

void checkAndMakeFiles() {
  const auto calendar = SchoolCalendar::load();
  if (!calendar || !ReadSysInfoSchoolData() || !RefreshMemoryList() || !UpdateAllMarssStatusLines()) std::exit(1);
  const auto run = StudentRun::load(marss::RowsOfFiles);
  if (!run) std::exit(1);
  const std::vector<RunStudent> students = run->students(Who::Marss);
  marss::checkNumbersAndBirthDates(students);
  for (const RunStudent& student : students) marss::checkStatusLines(student);
  marss::schoolFile(MarssSeason::EndOfYear, marss::gradesInUse(students));
  marss::studentFile(MarssSeason::EndOfYear, students, *calendar);
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back(
      {"MARSS: Calculate Attendance", inHighSchool<calculate>, readForLines, forgetDays, inHighSchool<calculate>});
  cases.push_back({"MARSS: End Of Year Files", inHighSchool<checkAndMakeFiles>, readForFiles});
}
}  // namespace

const BenchCases announced{addCases};
