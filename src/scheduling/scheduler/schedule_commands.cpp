#include "scheduling/scheduler/schedule_commands.h"

#include <algorithm>

#include "scheduling/scheduler/issues_report.h"
#include "scheduling/scheduler/run_options.h"
#include "session/login.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/ensure.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
constexpr const char* timeFrameTexts[] = {"", "the year", "Semester 2", "Trimester 2 or 3", "Trimester 3"};

bool BackupSchedulesAndGrades() {  // false: it failed, and the user does not want to go on
  for (const TableName* table : {&names::ScheduleGrades, &names::ScheduleGradesOther}) {
    SqlErrorList e;
    if (SqlSucceeded(SqlBackupTable(e, *table))) continue;
    DisplaySqlError("", e);
    return Alert_Question(Alert::OkCancel, {"Unable to create a backup of Schedules and Grades.  Do you wish to "
                                            "continue scheduling students?"}) == Answer::Yes;
  }
  return true;
}

// Asked before anything is locked: other users are entering grades.
bool goesOnDespiteGrades(const ScheduleRunOptions& options) {
  const std::optional<StudentRun> students = StudentRun::load(Rows::Schedules);
  if (!students || !LoadCourseData()) return false;
  const bool isOne = options.recordNumber != 0;
  const auto hasGrades = [&](const RunStudent& student) {
    const int grade = student.summary->Grade;
    const bool isChosen =
        isOne ? student.slot == options.recordNumber : grade >= options.fromGrade && grade <= options.toGrade;
    return isChosen && StudentHasGradesInTimeFrame(*student.grades, options.frame);
  };
  if (std::ranges::none_of(students->students(Who::Building), hasGrades)) return true;
  return Alert_Warning(Alert::ScheduleDespiteGrades,
                       {isOne ? "This student already has" : "Some students already have",
                        timeFrameTexts[options.frame], isOne ? "this student" : "students"}) == Answer::Yes;
}

std::string doneText(const StudentRun& students, int recordNumber) {  // of one student, or 0
  if (recordNumber == 0) return "The students are scheduled: every course has its section.";
  const auto hasCourses = [&](const RunStudent& s) {
    return s.slot == recordNumber && std::ranges::any_of(s.grades->slots, [](auto& slot) { return slot.course != 0; });
  };
  return FormatStudentName_LastFirst(MemoryList[recordNumber]) +
         (std::ranges::any_of(students.students(Who::Building), hasCourses)
              ? " is scheduled: every course has its section."
              : " has no courses to be scheduled.");
}

void schedule(const ScheduleRunOptions& options) {
  SchedulingResult result;
  std::string done;
  {
    LockedSchedules schedules(options.recordNumber);
    const std::optional<StudentRun> students = schedules.read();
    if (!students || !LoadCourseData()) return;
    const std::optional<PrerequisiteSet> prerequisites = LoadPrerequisites();
    if (!prerequisites) return;
    const SchedulingRun run{schedules,     *students, *prerequisites,
                            options.frame, options,   static_cast<std::uint32_t>(Date_Now())};
    result = options.recordNumber != 0 ? ScheduleAStudent(run, options.recordNumber)
                                       : ScheduleIntoClasses(run, options.fromGrade, options.toGrade, options.byGender);
    done = doneText(*students, options.recordNumber);
  }
  Sound_Beep();
  if (!result.issues.empty())
    ScheduleIssuesReport(result);
  else if (result.isComplete)
    DoneBox(done);
}
}  // namespace
}  // namespace scheduling

void ScheduleStudentsCommand() {
  using namespace scheduling;
  if (!MayChange(Right::Schedules) || !Login_IsOneSchool() || !IsScheduleLocked()) return;
  const std::optional<ScheduleRunOptions> options = ScheduleIntoClassesDialog(RunPurpose::Scheduling);
  if (options && mayScheduleIn(options->frame) && goesOnDespiteGrades(*options) && BackupSchedulesAndGrades())
    schedule(*options);
}

void ScheduleAStudentCommand() {
  using namespace scheduling;
  if (!MayChange(Right::Schedules) || !Login_IsOneSchool()) return;
  const std::optional<ScheduleRunOptions> options = ConflictsForAStudentDialog(RunPurpose::Scheduling);
  if (options && goesOnDespiteGrades(*options)) schedule(*options);
}
