#include "students/records/enrollment_changes.h"

#include <algorithm>

#include "platform/alerts.h"
#include "session/session.h"
#include "students/named_students.h"
#include "students/records/student_change.h"
#include "students/student_values.h"

namespace {
using Kind = EnrollmentChangeKind;

struct Enrolled {
  StudentSummaryRecord student;
  AttendanceRec attendance;
};

bool hasRoom(const AttendanceRec& a) { return a.AttCodes.back() == 0; }
void addCode(AttendanceRec& a, int code) {  // for the last change; earlier ones may have none
  const auto last = std::find_if(a.AttCodes.rbegin(), a.AttCodes.rend(), [](auto stored) { return stored != 0; });
  const std::size_t free = static_cast<std::size_t>(a.AttCodes.rend() - last), changes = statusChanges(a).size();
  a.AttCodes[std::min(std::max(free + 1, changes) - 1, a.AttCodes.size() - 1)] = static_cast<std::uint8_t>(code);
}

// The nonmember mark keeps what is recorded for a day, which counts again once the student is a member.
void setMember(AttendanceRec& a, int first, int last, bool member) {
  for (int day = std::max(first, 1); day <= std::min(last, int{SchoolDayCount}); ++day) {
    std::uint8_t& code = a.AttendanceValue[static_cast<std::size_t>(day - 1)];
    code = static_cast<std::uint8_t>(member ? code & ~NonmemberDay : code | NonmemberDay);
  }
}

std::uint8_t storedCode(const EnrollmentStatusChange& change) {
  const int kind = change.entry ? StoredEntry : StoredWithdrawal;
  return static_cast<std::uint8_t>(change.isOfKind || change.code ? kind + change.code : 0);
}

// These return why they refuse; null: done.
const char* drop(Enrolled& e, const EnrollmentRequest& r) {
  e.student.IsMember = false;
  if (r.day > 0) {
    if (!hasRoom(e.attendance)) return "Already twenty codes.  Withdrawal cannot be completed.";
    setMember(e.attendance, r.day + 1, SchoolDayCount, false);
    addCode(e.attendance, r.code + StoredWithdrawal);
  } else if (StateSelector == Iowa) {
    e.attendance.LastLocation = static_cast<std::uint8_t>(r.code);
    e.student.IsLeftOutOfAttendance = true;
  }
  return nullptr;
}

void makeMember(StudentSummaryRecord& s) {
  s.IsMember = true;
  s.IsLeftOutOfAttendance = false;
}

// An entry on the first day has no code, and changes nothing for a student who is already a member.
const char* add(Enrolled& e, const EnrollmentRequest& r) {
  makeMember(e.student);
  const auto& days = e.attendance.AttendanceValue;
  if (r.day == 1 && isMemberDay(days.front()) && isMemberDay(days.back())) return nullptr;
  if (!hasRoom(e.attendance)) return "Already twenty codes.  Entry cannot be completed.";
  e.attendance.AttCodes = {};
  setMember(e.attendance, 1, r.day - 1, false);
  setMember(e.attendance, r.day, SchoolDayCount, true);
  if (r.day > 1) addCode(e.attendance, r.code + StoredEntry);
  return nullptr;
}

// A re-entry on the day after the withdrawal undoes it, as if neither had happened.
const char* reEnter(Enrolled& e, const EnrollmentRequest& r) {
  constexpr int reEntry = 24;
  makeMember(e.student);
  std::vector<EnrollmentStatusChange> former = statusChanges(e.attendance, true);
  const std::size_t before = statusChanges(e.attendance).size();
  setMember(e.attendance, r.day, SchoolDayCount, true);
  const std::size_t after = statusChanges(e.attendance).size();
  if (after > before) {
    if (!hasRoom(e.attendance)) return "Sorry, already twenty codes.  Re-entry cannot be completed.";
    addCode(e.attendance, reEntry + StoredEntry);
  } else if (after < before) {
    former.erase(former.begin() + static_cast<std::ptrdiff_t>(after),
                 former.begin() + static_cast<std::ptrdiff_t>(before));
    std::ranges::rotate(former, former.begin() + static_cast<std::ptrdiff_t>(after));  // an entry on day 1 comes first
    e.attendance.AttCodes = {};
    for (auto slot = e.attendance.AttCodes.begin(); const EnrollmentStatusChange& change : former)
      if (slot != e.attendance.AttCodes.end()) *slot++ = storedCode(change);
  }
  return nullptr;
}

struct Run {
  Kind kind;
  const char* verb;
  const char* (*change)(Enrolled&, const EnrollmentRequest&);
  const char *written, *notWritten;  // about the history
};
constexpr Run dropping{Kind::Drop, "drop", drop, "An enrollment history record was updated appropriately.",
                       "A corresponding enrollment history record was NOT updated."};
constexpr Run droppingGrade{Kind::DropGrade, "drop", drop, dropping.written, dropping.notWritten};
constexpr Run adding{Kind::Add, "add", add, "A corresponding enrollment history record was also created.",
                     "A corresponding enrollment history record was NOT created."};
constexpr Run addingFirstDay{Kind::Add, "add", add, "An enrollment history record was created.",
                             "An enrollment history record was NOT created."};
constexpr Run reEntering{Kind::ReEnter, "re-enter", reEnter, adding.written, adding.notWritten};

HistoryResult writeHistory(const Run& run, const EnrollmentRequest& r, const FormerEnrollment& former,
                           std::string& message) {
  EnrollmentChange change{run.kind, std::max(r.day, 1), r.history};
  if (run.change == drop) change.fields.ExitCode = static_cast<std::uint8_t>(r.code);
  const HistoryResult result = RecordEnrollmentHistoryChange(r.recordNumber, change, former, message);
  if (!message.empty() || run.kind == Kind::DropGrade) return result;
  message = result == HistoryResult::Written ? run.written : run.notWritten;
  message += result == HistoryResult::Written ? " You may verify" : " You may edit";
  message +=
      " the student's enrollment history on the Edit Student Data screen by clicking the Edit History button in the "
      "State Reporting tab.";
  return result;
}

struct Outcome {
  bool done = false;
  HistoryResult history = HistoryResult::Refused;
  std::string message = {};  // shown once nothing is locked anymore
  bool overtaken = false;    // the student in memory is out of date
};

// The student's current or latest time as a member, or the one `before` it, as day numbers; 0: none.
DayRange lastStay(const AttendanceRec& a, std::size_t before = 0) {
  const std::vector<DayRange> stays = FindEnrollmentSpans(a, {});
  if (stays.size() <= before) return {0, 0};
  const DayRange& stay = stays[stays.size() - 1 - before];
  return {stay.first + 1, stay.last + 1};
}

// Whether the request is already fulfilled: a second entry would be a second stay.
bool isDone(const Run& run, int day, const Enrolled& now) {
  const DayRange stay = lastStay(now.attendance);
  if (run.change == drop) return !now.student.IsMember && day > stay.last;
  if (day == 1 && StateSelector == Iowa) return false;  // the history gets its entry anyway
  const bool isFromThen = run.change == reEnter ? stay.first <= day : stay.first == day;
  return now.student.IsMember && stay.last == SchoolDayCount && isFromThen;
}

// Whether Add Student would give a student who has left another first day, and membership to the end of the year.
bool takesDropBack(const Run& run, int day, const DayRange& stay) {
  return run.change == add && stay.last < SchoolDayCount && day <= stay.last && day != stay.first;
}

// Why nothing may be changed: another user was quicker, there is nothing left to do, or more would change than the user
// asks for. Empty: go on.
std::string whyOvertaken(const Run& run, int day, const StudentSummaryRecord& shown, const Enrolled& now) {
  const StudentSummaryRecord& s = now.student;
  if (s.DbBuildingNumber != shown.DbBuildingNumber) {
    const int building = BuildingIndexOfNumber(s.DbBuildingNumber);
    return Fmt("Another user has moved this student to %s.",
               building < 1 ? "another building" : BuildingTable[building].Name.c_str());
  }
  if (s.StudentID != shown.StudentID)
    return Fmt("Another user has given this student another number: %d.", s.StudentID);
  const bool byOthers = s.IsMember != shown.IsMember;
  const DayRange stay = lastStay(now.attendance);
  const DayRange former = lastStay(now.attendance, 1);
  if (!byOthers && run.change == add && day <= former.last)
    return Fmt(
        "This student was away from day # %d to day # %d, and would be counted as present there.  To change the first "
        "day, choose Edit Attendance.%s",
        former.last + 1, stay.first - 1,
        StateSelector == Iowa ? "  In Edit Student Data, correct the enrollment history, too." : "");
  if (!byOthers && takesDropBack(run, day, stay))
    return Fmt(
        "This student has left: the last day was # %d.  If the student is back, choose Re-enter Student.  To change "
        "the first day: Re-enter Student on day # %d, Add Student on day # %d, then Drop Student on day # %d.",
        stay.last, stay.last, day, stay.last);
  if (!byOthers && !isDone(run, day, now)) return "";
  const char* what = s.IsMember ? "entered" : "dropped";
  const std::string who =
      byOthers ? Fmt("Another user has %s this student already", what) : Fmt("This student has been %s already", what);
  if (s.IsMember) return who + Fmt(": the first day was # %d.", stay.first);
  const bool duringYear = stay.last < SchoolDayCount;  // a drop before the year leaves no mark in attendance
  return who + (duringYear ? Fmt(": the last day was # %d.", stay.last) : ".");
}

Outcome change(const Run& run, const EnrollmentRequest& r) {
  SqlErrorList e;
  StudentChange writing(e, r.recordNumber);  // the locks below end with it
  Enrolled enrolled;
  const auto busy = [&](const char* what, const TableName& table) {
    return Outcome{.message = Fmt("Student's %s is busy or locked.  Cannot %s student now.\n\n", what, run.verb) +
                              HeldText(HeldStudent(table, r.recordNumber)) + "."};
  };
  const StudentSummaryRecord shown = MemoryList[r.recordNumber];
  Access held = ReadStudentRecord_Data(r.recordNumber, true, enrolled.student);
  if (held == Access::ReadOnly) return busy("record", names::Students);
  if (held == Access::Locked && enrolled.student.StuRefNum != shown.StuRefNum)
    return {.message = "Another user has deleted this student."};
  if (held == Access::Locked) held = ReadAttendanceRecord(r.recordNumber, true, enrolled.attendance);
  if (held == Access::ReadOnly) return busy("attendance record", names::Attendance);
  if (held == Access::Failed) return {};
  if (const std::string why = whyOvertaken(run, r.day, shown, enrolled); !why.empty())
    return {.message = why + "  Nothing has been changed.", .overtaken = true};

  Outcome outcome;
  const bool isIowa = StateSelector == Iowa;
  const FormerEnrollment former{enrolled.student.IsMember, enrolled.attendance};
  if (isIowa && run.kind == Kind::Add && !CheckAddStudentEnrollmentHistory(r.recordNumber, former, outcome.message))
    return outcome;
  if (const char* refusal = run.change(enrolled, r)) return {.message = refusal};

  if (enrolled.attendance != former.attendance && !WriteAttendanceRecord(r.recordNumber, enrolled.attendance))
    return {};
  if (!WriteStudentRecord_Summary(r.recordNumber, enrolled.student)) return {};
  if (isIowa) outcome.history = writeHistory(run, r, former, outcome.message);
  if (outcome.history == HistoryResult::Failed) return {};
  if (writing.keep()) {
    outcome.done = true;
    return outcome;
  }
  DisplaySqlError("An error occurred writing student data.", e);
  return {};
}

Outcome perform(const Run& run, const EnrollmentRequest& r) {
  const Outcome outcome = change(run, r);
  if (StudentSummaryRecord latest; outcome.overtaken) ReadStudentRecord_Data(r.recordNumber, false, latest);
  const bool isOneOfMany = run.kind == Kind::DropGrade;
  const std::string whose = isOneOfMany ? FormatStudentName_LastFirst(MemoryList[r.recordNumber]) + ":\n" : "";
  const auto tell = outcome.history == HistoryResult::Written ? DoneBox : WarningBox;
  if (!outcome.message.empty()) tell(whose + outcome.message);
  return outcome;
}
}  // namespace

bool DropStudentRun(const EnrollmentRequest& r, int* gradeHistories) {
  const Outcome outcome = perform(gradeHistories ? droppingGrade : dropping, r);
  if (gradeHistories && outcome.done && outcome.history == HistoryResult::Written) ++*gradeHistories;
  return outcome.done;
}
bool AddStudentRun(const EnrollmentRequest& r) { return perform(r.day > 1 ? adding : addingFirstDay, r).done; }
bool ReEnterStudentRun(const EnrollmentRequest& r) { return perform(reEntering, r).done; }
