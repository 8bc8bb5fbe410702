#pragma once
// All rows of all students, for reports, lists and files that go through a whole school. They are read before the first
// line is drawn or written, in a number of statements that does not grow with the school.
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_Marss.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_ScheduleGrades.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "sql/tables/Sql_Students.h"
#include "students/records/contacts.h"

struct Rows {  // what is read besides the summaries: Rows::General | Rows::Contacts
  enum : unsigned {
    General = 1,
    Contacts = 2,
    Attendance = 4,
    Sections = 8,  // schedules without grades, read in a third of the time
    Schedules = Sections | 256,
    Enrollment = 16,
    Removals = 32,
    Lunch = 64,
    Marss = 128,
    All = 511
  };
};

// No pointer is null: what was not asked for, or does not exist, is empty.
struct RunStudent {
  int slot;  // the record number
  const StudentSummaryRecord* summary;
  const GeneralStudentRow* general;
  const StudentContactRef* contacts;
  const AttendanceRec* attendance;
  const StuSchedGradesRec* grades;
  std::span<const EnrollmentHistoryRecord> enrollment;
  std::span<const RemovalRecord> removals;
  const StudentLunchRecord* lunch;
  std::span<const MarssStatusLine> lines;
};

enum class Who {
  All,       // every student in use
  Building,  // of the open building, without adults
  Marss      // those of them who are reported to the state
};

// The students as they were at one moment (see OneMoment). What it returns is valid as long as it exists.
class StudentRun {
 public:
  static std::optional<StudentRun> load(unsigned rows);  // none: the user has been told
  bool has(unsigned rows) const { return (rows_ & rows) == rows; }

  std::vector<RunStudent> students(Who) const;  // by record number
  RunStudent at(int slot) const;                // empty if there is nobody
  LoadedContacts& contacts() const { return *contacts_; }

 private:
  void repair();

  unsigned rows_ = 0;
  std::vector<StudentSummaryRecord> students_;  // these four by record number
  std::vector<GeneralStudentRow> general_;
  std::vector<AttendanceRec> attendance_;
  std::vector<StudentLunchRecord> lunch_;
  std::unique_ptr<LoadedContacts> contacts_ = std::make_unique<LoadedContacts>();
  SchedGradesByStuRefNum grades_;
  ByStuRefNum<EnrollmentHistoryRecord> enrollment_;
  ByStuRefNum<RemovalRecord> removals_;
  ByStuRefNum<MarssStatusLine> lines_;
};
