#include "grades/transcripts/cumulative/cumulative_link.h"

#include <cmath>
#include <functional>

#include "grades/gpa/gpa.h"
#include "grades/transcripts/transcript_totals.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/admin_info.h"
#include "session/login.h"
#include "session/student_index.h"
#include "sql/tables/schedule_totals.h"
#include "students/records/student_records.h"

namespace {
std::optional<ScheduleTotalsByStuRefNum> readPrevious(std::span<const int> recordNumbers) {
  std::vector<std::int64_t> students;
  for (const int number : recordNumbers) students.push_back(StuRefNumOf(number));
  SqlErrorList errors;
  ScheduleTotalsByStuRefNum previous;
  if (SqlSucceeded(SqlFetchStudents_ScheduleGradesOther(errors, students, previous))) return previous;
  DisplaySqlError("Error reading student Schedule Grades record.", errors);
  return {};
}

StudentTotals totalsOf(const TranscriptTables& tables, const StudentTranscript& transcript, int recordNumber,
                       ScheduleTotalsByStuRefNum& schedules) {
  const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(recordNumber)];
  const ScheduleTotals& previous = schedules[student.StuRefNum];
  const GpaSums sums = carriedInSums(tables, transcript, student);
  StudentTotals totals{
      recordNumber,
      {previous.Earned, previous.Attempted, previous.GradePoints},
      {static_cast<float>(sums.earned), static_cast<float>(sums.attempted), static_cast<float>(sums.points)},
      previous.PrevNumRaisedGrades,
      sums.raised,
      transcript.base};
  totals.base.StuRefNum = student.StuRefNum;
  return totals;
}

bool writeToSchedules(std::span<const StudentTotals> students) {
  const bool raisedGradesCount = DistrictRaisedGradeBonus(1) != 0;
  std::vector<ScheduleTotals> rows;
  for (const StudentTotals& student : students) {
    if (!student.differ() && !(raisedGradesCount && student.previousRaised != student.transcriptRaised)) continue;
    const CarriedFigures& figures = student.differ() ? student.transcript : student.previous;
    rows.push_back({StuRefNumOf(student.recordNumber), figures.earned, figures.attempted, figures.points,
                    static_cast<std::int16_t>(student.transcriptRaised)});
  }
  SqlErrorList errors;
  return SqlSucceededOrTold(SqlSave_ScheduleGradesOther(errors, rows), errors,
                            "Unable to write to stu_sched_grade file");
}

std::optional<std::vector<StudentTotals>> compare(const TranscriptTables& tables, std::span<const int> students) {
  const OneMoment together;
  const auto transcripts = StudentTranscripts::loadRecords(tables, students, LineOrder::Plain);
  auto previous = transcripts ? readPrevious(students) : std::nullopt;
  if (!previous) return {};
  std::vector<StudentTotals> totals;
  for (const int number : students)
    totals.push_back(totalsOf(tables, transcripts->of(StuRefNumOf(number)), number, *previous));
  return totals;
}

// `lock` waits for their schedules. By then others may have changed the transcripts.
bool update(const TranscriptTables& known, std::span<const int> students, const std::function<bool()>& lock) {
  AllOrNothing updating;
  if (!lock()) return false;
  const auto tables = known.latest();
  const auto totals = tables ? compare(*tables, students) : std::nullopt;
  return totals && writeToSchedules(*totals) && updating.keep();
}

std::vector<int> activeStudents() {
  std::vector<int> students;
  for (int number = 1; number < std::ssize(MemoryList); ++number)
    if (IsActiveGradeStudentInBuilding(MemoryList[static_cast<std::size_t>(number)])) students.push_back(number);
  return students;
}

bool tellUnlessUpdated(bool updated) {
  if (!updated)
    WarningBox(
        Fmt("The transcripts have been saved, but the schedules still have the old credits and grade points from "
            "them.\n\nTo update the schedules, use 'Bring %s Up To Date'.",
            TranscriptYearText(OpenTranscriptYear()).c_str()));
  return updated;
}
}  // namespace

bool FigureDiffers(float a, float b, double tolerance) { return std::abs(a - b) > tolerance; }

bool StudentTotals::differ(double tolerance) const {
  return FigureDiffers(previous.earned, transcript.earned, tolerance) ||
         FigureDiffers(previous.attempted, transcript.attempted, tolerance) ||
         FigureDiffers(previous.points, transcript.points, tolerance);
}

std::optional<std::vector<StudentTotals>> CompareStudentTotals(const TranscriptTables& tables) {
  return compare(tables, activeStudents());
}

bool TranscriptLinkIsOn() { return CurrentAdminInfo->IsEnableTransCumLink && Login_IsOneSchool(); }

bool UpdateCumsFromTranscripts(const TranscriptTables& tables) {
  Progress progress("Updating student cumulative data", 1);
  progress.Set(0);
  return update(tables, activeStudents(), LockScheduleGrades_AllStudents);
}

bool UpdateTranscriptBasesFromCums(const TranscriptTables& tables) {
  const auto totals = CompareStudentTotals(tables);
  if (!totals) return false;
  Progress progress("Updating student cumulative data...", static_cast<int>(totals->size()));
  AllOrNothing writing;
  for (int done = 0; const StudentTotals& student : *totals) {
    progress.Set(++done);
    if (!student.differ()) continue;
    TranscriptBase base = student.base;
    base.CreditsEarned = Num_RoundDecimals(base.CreditsEarned + student.previous.earned - student.transcript.earned, 3);
    base.CreditsAttempted =
        Num_RoundDecimals(base.CreditsAttempted + student.previous.attempted - student.transcript.attempted, 3);
    base.GradePoints = Num_RoundDecimals(base.GradePoints + student.previous.points - student.transcript.points, 3);
    if (!WriteTranscriptBase(base)) return false;
  }
  SqlErrorList errors;
  return SqlSucceededOrTold(writing.commit(errors), errors, "Unable to write to Transcript Base file");
}

bool RefreshCumsIfLinked() {
  if (!ReadAdminInfo_AllBuildings()) return false;
  if (!TranscriptLinkIsOn()) return true;
  const auto tables = TranscriptTables::load();
  return tellUnlessUpdated(tables && UpdateCumsFromTranscripts(*tables));
}

bool RefreshCumsIfLinked(const TranscriptTables& tables, int recordNumber) {
  return !TranscriptLinkIsOn() || tellUnlessUpdated(update(tables, {&recordNumber, 1},
                                                           [=] { return LockScheduleGrades_Student(recordNumber); }));
}
