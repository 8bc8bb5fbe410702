#pragma once
// The data for the lines of the library's files. All of it is read before the first file is written.
#include <functional>
#include <optional>
#include <vector>

#include "attendance/attendance_tally.h"
#include "discipline/discipline_records.h"
#include "exports/school_classes.h"
#include "grades/gpa/gpa_detail.h"
#include "session/school_calendar.h"
#include "students/runs/student_run.h"

namespace exports {
// The files have two forms. North Dakota's has a line for each student, with attendance up to a chosen day. All other
// districts' has a line for each of the student's MARSS status lines.
enum class LibraryForm { Marss, NorthDakota };

constexpr int LibraryPhones[] = {10, 20, 21};  // kinds: at home, and both at work

struct LibraryData {
  LibraryForm form;
  int lastDay;  // for North Dakota
  StudentRun run;
  SchoolCalendar calendar;
  DisciplineCodeTables disciplineCodes;
  ByStuRefNum<DisciplineRec> incidents;
  std::vector<PeriodAttendanceRow> periodMarks;
  std::vector<int> standardYears;  // of graduation, by record number; only in Minnesota

  // Load the courses, teachers, grade values, school data and special days first. None: the user has been told.
  static std::optional<LibraryData> load(LibraryForm, int lastDay);
};

std::vector<int> librarySchools(const LibraryData&);  // those that have students, in the order of their grades

struct LibraryTerm {
  int number = 0;
  TermType type = Term::None;
  const char* kind = "";
  std::string start = {}, end = {};
};

struct AttendanceEvent {
  enum : int { Morning = -2, Afternoon };
  int day = 0;
  int period = 0;  // or the half of the day
  bool absent = false, excused = false;
  int reason = 0;
};

struct LibraryFigures {
  double daysAttended = 0, daysAbsent = 0;
  double credits = 0, creditsThisYear = 0, gpa = 0, gpaThisYear = 0;
};

// Members that don't apply to a file's lines are empty.
struct LibraryRow {
  const LibraryData& data;
  int school = 0;
  const RunStudent* student = nullptr;
  const MarssStatusLine* line = nullptr;
  SchoolClass schoolClass = {};
  int teacher = 0;
  int ordinal = 0;  // of the contact, or of the grade among those of its class
  const LibraryTerm* term = nullptr;
  const FoundContact* contact = nullptr;
  const CumDetailLine* grade = nullptr;
  const DisciplineRec* incident = nullptr;
  AttendanceEvent event = {};
  LibraryFigures figures = {};
};

// Each of these hands out the rows of one kind, in the order of their file.
using TakeRow = std::function<void(const LibraryRow&)>;
using LibraryRows = void(const LibraryData&, const TakeRow&);
LibraryRows schoolRows, schoolYearRows, termRows, teacherRows, courseRows, sectionRows;
LibraryRows attendanceRows, enrollmentRows, contactRows, seatRows, gpaRows, gradeRows, incidentRows;
}  // namespace exports
