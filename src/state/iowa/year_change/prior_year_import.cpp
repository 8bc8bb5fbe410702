// Window: at the beginning of a year, carries over returning students' enrollment from the end of the last one.
#include <algorithm>

#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/rights.h"
#include "session/second_building.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"
#include "sql/tables/last_year.h"
#include "state/iowa/iowa_commands.h"
#include "state/reported_students.h"
#include "students/named_students.h"
#include "students/records/attendance_record.h"
#include "students/student_values.h"

namespace {
using History = std::vector<EnrollmentHistoryRecord>;

struct LastYear {
  std::vector<StudentSummaryRecord> students;
  std::vector<GeneralStudentRow> general;
  ByStuRefNum<EnrollmentHistoryRecord> histories;
  std::unordered_map<std::uint32_t, std::size_t> places;  // by StuRefNum

  bool load() {
    if (!InMem_InitLastYearStudentsMem(CurrentSchoolYear, students) ||
        !InMem_InitLastYearGeneralStudentMem(CurrentSchoolYear, general) ||
        !InMem_InitLastYearEnrollHistMem(CurrentSchoolYear, histories))
      return false;
    general.resize(students.size());
    for (std::size_t n = 1; n < students.size(); ++n)
      if (students[n].IsInUse) places.emplace(students[n].StuRefNum, n);
    return true;
  }
  std::size_t placeOf(const StudentSummaryRecord& student) const {  // 0: new this year
    const auto found = places.find(student.StuRefNum);
    return found != places.end() && Str_CompareNoCase(students[found->second].LastName, student.LastName) == 0
               ? found->second
               : 0;
  }
};

const EnrollmentHistoryRecord& latestOf(const History& history) {  // of two on the same day, the later one
  return *std::ranges::max_element(history.rbegin(), history.rend(), {}, &EnrollmentHistoryRecord::EntryDate);
}

// A student's data for this year, and which parts must be written.
struct Carried {
  StudentSummaryRecord student;
  History history;
  bool historyChanged = false, flagsChanged = false;
  std::uint8_t lastLocation = 0;  // 0: no change

  void setFlags(bool member, bool reported) {
    student.IsMember = member;
    student.IsLeftOutOfAttendance = !member;
    student.IsLeftOutOfStateReports = !reported;
    flagsChanged = true;
  }
  bool takeEntry(const EnrollmentHistoryRecord& last) {  // false: no change
    EnrollmentHistoryRecord& first = history[0];
    if (first.EntryCode == last.EntryCode) return false;
    first.EntryCode = last.EntryCode;
    first.FTE = last.FTE;
    first.AccountableDistrict = last.AccountableDistrict;
    first.NonPublicSchoolNumber = last.NonPublicSchoolNumber;
    historyChanged = true;
    return true;
  }
  void takeResidence(const EnrollmentHistoryRecord& last, const char* entryType) {
    const EnrollmentHistoryRecord before = history[0];
    if (entryType) history[0].EntryType = entryType;
    history[0].ResidentDistrict = last.ResidentDistrict;
    history[0].ResidentCounty = last.ResidentCounty;
    history[0].FosterCare = last.FosterCare;
    historyChanged |= history[0] != before;
  }
  void takeExit(const EnrollmentHistoryRecord& last, Seconds1904 firstDay) {
    constexpr IntRange servedElsewhere[] = {{2, 3}, {10, 11}};
    constexpr IntRange gone[] = {{1, 1}, {4, 4}, {6, 8}, {13, 14}};
    constexpr IntRange expectedBack[] = {{5, 5}, {9, 9}, {29, 29}};
    if (InRanges(gone, last.ExitCode)) setFlags(false, false);
    if (InRanges(expectedBack, last.ExitCode) && takeEntry(last)) setFlags(true, true);
    if (!InRanges(servedElsewhere, last.ExitCode)) return;
    EnrollmentHistoryRecord& first = history[0];
    first.EntryCode = last.EntryCode;
    first.ExitCode = last.ExitCode;
    first.DestinationCode = last.DestinationCode;
    first.DestinationLocation = last.DestinationLocation;
    first.ExitDate = firstDay;
    historyChanged = true;
    if (!student.IsMember && student.IsLeftOutOfAttendance) return;
    setFlags(false, true);
    lastLocation = last.ExitCode;
  }
};

Carried carry(const RunStudent& s, const LastYear& lastYear, std::size_t place, Seconds1904 firstDay) {
  constexpr const char *sameBuilding = "01835", *otherBuilding = "01821";  // of EntryType_IA
  Carried now{*s.summary, {s.enrollment.begin(), s.enrollment.end()}};
  const auto history = lastYear.histories.find(s.summary->StuRefNum);
  if (history == lastYear.histories.end() || now.history.empty()) return now;
  const EnrollmentHistoryRecord& last = latestOf(history->second);
  const bool stays = lastYear.general[place].BuildingNumber == s.general->BuildingNumber;
  now.takeResidence(last, !lastYear.students[place].IsMember ? nullptr : stays ? sameBuilding : otherBuilding);
  if (last.ExitCode == 0)
    now.takeEntry(last);
  else if (now.history.size() == 1 && now.history[0].ExitCode == 0)
    now.takeExit(last, firstDay);
  return now;
}

bool writeLastLocation(int recordNumber, std::uint8_t code) {
  AttendanceRec attendance;
  const Access access = ReadAttendanceRecord(recordNumber, true, attendance);
  if (access == Access::ReadOnly)
    TellHeld("Student's attendance record is busy or locked.  Cannot import enrollment history now.",
             {names::Attendance, recordNumber, FormatStudentName_LastFirst(MemoryList[recordNumber])});
  attendance.LastLocation = code;
  return access == Access::Locked && WriteAttendanceRecord(recordNumber, attendance);
}

struct Counts {
  int matched = 0, histories = 0, lastLocations = 0, flags = 0;
};

std::optional<Counts> ImportEnrollmentHistoryPriorYearRun(const LastYear& lastYear, Seconds1904 firstDay) {
  AllOrNothing importing;
  const auto run = states::lockOpenStudents() && RefreshMemoryList()
                       ? StudentRun::load(Rows::General | Rows::Enrollment)
                       : std::nullopt;
  if (!run) return {};
  const std::vector<RunStudent> students = run->students(Who::Marss);
  Progress progress("Importing...", static_cast<int>(students.size()));
  Counts counts;
  ByStuRefNum<EnrollmentHistoryRecord> histories;
  for (int done = 0; const RunStudent& s : students) {
    if (++done % 100 == 0) progress.Set(done);
    const std::size_t place = lastYear.placeOf(*s.summary);
    if (!place) continue;
    const Carried now = carry(s, lastYear, place, firstDay);
    if (now.lastLocation && !writeLastLocation(s.slot, now.lastLocation)) return {};
    if (now.flagsChanged && !WriteStudentRecord_Summary(s.slot, now.student)) return {};
    if (now.historyChanged) histories[s.summary->StuRefNum] = now.history;
    ++counts.matched;
    counts.histories += now.historyChanged;
    counts.lastLocations += now.lastLocation != 0;
    counts.flags += now.flagsChanged;
  }
  SqlErrorList e;
  if (!SqlSucceededOrTold(SqlWriteStudents_EnrollmentHistoryV3(e, histories), e,
                          "An error occurred writing to the enrollment history file."))
    return {};
  return importing.keep() ? std::optional(counts) : std::nullopt;
}

bool ConfirmImportEnrollmentHistory() {
  const auto year = [](int first) { return Fmt("%02d-%02d", first % 100, (first + 1) % 100); };
  const std::string now = year(CurrentSchoolYear), before = year(CurrentSchoolYear - 1);
  const std::string question =
      Fmt("This process updates/overwrites the %s enrollment history for each student with the most recent information "
          "from the end of the %s school year.  This is typically used before making edits in %s.  Proceed?",
          now.c_str(), before.c_str(), now.c_str());
  return Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
}

bool askAndLoad(LastYear& lastYear) {
  const SecondBuilding server{SecondBuilding::LastYear{}};
  return server.connected() && ConfirmImportEnrollmentHistory() && lastYear.load();
}

void tell(const Counts& counts) {
  const auto updated = [&](const char* what, int students) {
    WarningBox(Fmt("%s updated for %d of ", what, students) + StudentsText(counts.matched) + ".");
  };
  updated("Enrollment History records were", counts.histories);
  if (counts.lastLocations) updated("Last Location Code was", counts.lastLocations);
  if (counts.flags) updated("Active, Attendance, and/or State Reporting flags were", counts.flags);
}
}  // namespace

void ImportEnrollmentHistoryPriorYear() {
  if (!MayChange(Right::StateReporting) || !MayChange(Right::Attendance))
    return WarningBox(
        "Your user account does not have Make Change access to state reporting and/or attendance information.  See "
        "FILE->WHO AM I for more information.");
  const auto calendar = SchoolCalendar::load();
  if (!calendar) return;
  if (!calendar->date(1))
    return WarningBox(
        "Please enter a date for Day 1 in Attendance - Day - Day Names before importing enrollment history from prior "
        "year.");
  LastYear lastYear;
  if (!askAndLoad(lastYear) || !RefreshMemoryList() || !states::updateEntryDates()) return;
  if (const auto counts = ImportEnrollmentHistoryPriorYearRun(lastYear, calendar->date(1))) return tell(*counts);
  RefreshMemoryList();  // the list still has the undone changes
}
