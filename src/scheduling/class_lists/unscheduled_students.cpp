#include "scheduling/class_lists/unscheduled_students.h"

#include "reports/table_report.h"
#include "scheduling/registration/course_choice_dialog.h"
#include "scheduling/schedule_rows.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
struct Row {
  int number;
  const StudentSummaryRecord& student;
};

// clang-format off
const std::vector<ListColumn<Row>> columns{
    {"",         3, Align::Right, [](const Row& row) { return std::to_string(row.number); }},
    {"Student", 30, Align::Left,  [](const Row& row) { return FormatStudentName_LastFirst(row.student); }},
    {"Stu #",    9, Align::Right, [](const Row& row) { return std::to_string(row.student.StudentID); }},
    {"Grade",    8, Align::Right, [](const Row& row) { return GradeCodeText(row.student.Grade); }}};
// clang-format on

std::string eligibleTerms(int course) {
  std::string terms;
  const int count = TermFamilyPeriodCount(allCourses[course].CourseTermType);
  for (int n = 0; n < count; ++n)
    if (GetCourseEligibleTerms(course) >> n & 1)
      terms += Fmt("%s  ", (count == 2 ? TermNames : TermShortNames)[CourseTermTypeOfPeriod(course, n)]);
  return terms.empty() ? "Currently not offered" : "Terms offered: " + terms;
}

void UnscheduledStudentsReport(const std::vector<int>& courses) {
  const auto run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  const Seats seats(members(*run));
  TableReport<Row> report(columns, {.name = "Unscheduled Students",
                                    .none = "Everybody who has requested the chosen courses has a section."});
  for (const int course : courses) {
    int count = 0;
    for (const Seat& seat : seats.of(course)) {
      if (IsSectionActive(course, seat.slot->section)) continue;
      if (count == 0)
        report.newPage({Fmt("%3d  %20s         Unscheduled Students      %s", course,
                            allCourses[course].CourseName.c_str(), eligibleTerms(course).c_str())});
      report.add({++count, *seat.student.summary});
    }
  }
  report.preview();
}
}  // namespace
}  // namespace scheduling

void UnscheduledStudentsCommand() {
  if (!MayRead(Right::Schedules) || !LoadCourseData()) return;
  const auto courses = CourseChoiceDialog("Unscheduled Students");
  if (courses && LoadForCourseReport()) scheduling::UnscheduledStudentsReport(*courses);
}
