#include "grades/report_cards/card_run.h"

#include <algorithm>

#include "attendance/attendance_tally.h"
#include "grades/comments/teacher_comments.h"
#include "grades/honor_roll/honor_roll.h"
#include "grades/report_cards/format_options.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/course_table.h"
#include "session/district_rules.h"
#include "staff/teachers_rooms.h"
#include "students/contact_kinds.h"
#include "students/student_values.h"

namespace {
CardFigure figureOf(bool shown, std::string heading, const Gpa& average) {
  const bool hasValue = average.attempted > 0 || average.incomplete > 0;  // otherwise no grade counts toward it
  return {shown && hasValue ? std::move(heading) : "",
          District_CapsGPAAtFour() ? std::min(average.gpa, 4.0) : average.gpa, average.incomplete > 0};
}

// Two districts use the comment as a mark for responsibility: its mean over the courses graded in the period.
Gpa ComputeResponsibilityGPA(const StuSchedGradesRec& schedule, TermType term) {
  Gpa marks;
  int lastCounted = -1;
  const auto add = [&](const CountedGrade& counted) {
    if (counted.course.GpaVal == 0) return;
    marks.incomplete += IsGradeExcludedFromGPA(counted.grade);
    const int mark = schedule.slots[counted.slot].first.comment[TermComment];
    if (mark == 0 || !GradeValueOf(counted.grade).IsInGPA || counted.slot == lastCounted) return;
    lastCounted = counted.slot;
    marks.points += mark;
    marks.attempted += 1;
  };
  forCountedGrades(schedule, Counting::Period, term, add, true);
  if (marks.attempted > 0) marks.gpa = Num_RoundDecimals(marks.points / marks.attempted, 3);
  return marks;
}

CardFigures averagesOf(const RunStudent& student, const ReportCardOptions& options) {
  const StuSchedGradesRec& schedule = *student.grades;
  const int grade = student.summary->Grade;
  const TermType term = options.term(), rankTerm = District_ClassRankTerm(term);
  const CumStartGrades start = GetCumStartGrades(schedule);
  CardFigures figures;
  figures.totals = gpa(schedule, Counting::ThroughTerm, {.asOf = rankTerm, .gradeLevel = grade, .carriedIn = true});
  figures.term = figureOf(options.shows.termGpa, Fmt("%s GPA", TermShortNames[term]),
                          gpa(schedule, Counting::Period, {.asOf = term, .gradeLevel = grade}));
  figures.credits = {grade >= start.credit && District_ShowsGradCredits() ? "Grad Cr" : "",
                     credits(schedule, rankTerm, grade)};
  figures.cumulative = figureOf(options.shows.cumGpa && grade >= start.gpa, "Cum GPA", figures.totals);
  figures.year = District_UsesResponsibilityGPA()
                     ? figureOf(true, "Resp GPA", ComputeResponsibilityGPA(schedule, term))
                     : figureOf(options.shows.yearGpa, "Yr GPA",
                                gpa(schedule, Counting::ThroughTerm, {.asOf = term, .gradeLevel = grade}));
  return figures;
}

bool countAttendance(const RunStudent& student, std::span<const AttendanceSpan> spans,
                     std::vector<CardAttendance>& counted) {
  AttendanceRec record = *student.attendance;
  if (!ApplySpecialDaysToAttendance(student.slot, {}, record)) {
    WarningBox("An error occurred determining a student's building.  Please call QEL technical support.");
    return false;
  }
  const bool allTardies = CurrentAdminInfo->ReportCardFormatOptions.IncludeExcusedTardies;
  CardAttendance sum;
  for (const AttendanceSpan& span : spans) {
    const AttendanceTotals totals = span.days ? AccumulateAttendanceTotals(record, *span.days) : AttendanceTotals{};
    const CardAttendance period{span.days.has_value(), totals[TotalOf::DaysAbsent], totals[TotalOf::DaysAbsentExc],
                                totals[TotalOf::DaysAbsentUnx],
                                totals[allTardies ? TotalOf::Tardies : TotalOf::TardiesUnx]};
    counted.push_back(period);
    sum = {sum.isCounted || period.isCounted, sum.absent + period.absent, sum.excused + period.excused,
           sum.unexcused + period.unexcused, sum.tardies + period.tardies};
  }
  counted.push_back(sum);
  return true;
}
}  // namespace

std::string CardFigure::text(int width) const {
  return heading.empty() ? "" : Fmt("%*.3f%s", width, value, incomplete ? "*" : "");
}

std::string CardFigures::rankText() const { return rank.place > 0 ? Fmt("%d/%d", rank.place, rank.of) : ""; }

bool LoadCardNames() {
  return LoadGradingTables() && LoadStudentComments() && LoadAllTeachersAndRooms() && LoadSpecialAttAllGrades();
}
bool LoadReportCardTables() { return LoadCardNames() && ReadRCFormatOptions(); }

std::optional<CardRun> CardRun::load(const ReportCardOptions& options, unsigned moreRows) {
  const std::vector<int> students = SelectStudents(options.students, "No students match the selection criteria.");
  if (students.empty()) return {};
  Progress progress("Preparing report cards...", static_cast<int>(students.size()), true);
  std::optional<StudentRun> rows = StudentRun::load(Rows::Schedules | Rows::Attendance | Rows::Contacts | moreRows |
                                                    (options.shows.honorRoll ? Rows::General : 0u));
  if (!rows) return {};

  const TermType term = options.term();
  CardRun run{options, BuildAttendanceSpans(options.endingDays, term), std::move(*rows), {}};
  const ClassRanks ranks =
      options.shows.classRank ? ComputeClassRank(run.rows, District_ClassRankTerm(term)) : ClassRanks{};
  const std::optional<HonorRollTable> honorRoll =
      options.shows.honorRoll ? BuildHonorRollTable(run.rows, term) : HonorRollTable{};
  if (!honorRoll) return {};

  for (const int recordNumber : students) {
    if (!progress.Set(static_cast<int>(run.cards.size()))) return {};
    const RunStudent student = run.rows.at(recordNumber);
    Card card{student, averagesOf(student, options), cardLines(*student.grades, term)};
    card.figures.rank = ranks.of(recordNumber);
    card.figures.honorRolls = honorRoll->levelNamesOf(recordNumber);
    if (!countAttendance(student, run.spans, card.figures.attendance)) return {};
    run.cards.push_back(std::move(card));
  }
  return run;
}

std::vector<Addressee> CardRun::addressees() const {
  std::vector<int> students;
  for (const Card& card : cards) students.push_back(card.student.slot);
  return AddresseesOf(rows, students);
}

std::string HomeroomLine(const StudentSummaryRecord& student) {
  if (student.Homeroom == 0) return "";
  return (District_UsesHomeroomLabel() ? "HR  - " : "Adv - ") + AdvisorText(student);
}

// That district stores the counselor's teacher number as the student's state ID.
std::string CounselorLine(const StudentSummaryRecord& student) {
  if (!District_ShowsCounselor()) return "";
  const auto& teachers = CurrentAdminInfo->TeacherNames;
  const int number = Num_FromText(student.MarssAlternateID);
  return "Counselor - " + (number >= 0 && number < std::ssize(teachers) ? teachers[number].str() : "??");
}

std::string CardDateText() {
  return Fmt("%d-%d  %s", CurrentSchoolYear, CurrentSchoolYear + 1, TodayDateText().c_str());
}
