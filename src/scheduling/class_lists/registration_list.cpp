#include "scheduling/class_lists/registration_list.h"

#include "reports/table_report.h"
#include "scheduling/registration/course_choice_dialog.h"
#include "scheduling/schedule_rows.h"
#include "scheduling/schedule_slots.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
struct Row {
  int number;
  const StudentSummaryRecord& student;
  TermType forced;
};

// clang-format off
const std::vector<ListColumn<Row>> columns{
    {"",         3, Align::Right, [](const Row& row) { return std::to_string(row.number); }},
    {"Student", 30, Align::Left,  [](const Row& row) { return FormatStudentName_LastFirst(row.student); }},
    {"Stu #",    9, Align::Right, [](const Row& row) { return std::to_string(row.student.StudentID); }},
    {"Grade",    8, Align::Right, [](const Row& row) { return GradeCodeText(row.student.Grade); }},
    {"",        16, Align::Left,  [](const Row& row) { return row.forced ? Fmt("Forced into %s", TermNames[row.forced]) : ""; }}};
// clang-format on

std::string termsOffered(int course) {
  const NewCoursesStruct& record = allCourses[course];
  if (record.CourseTermType == Term::None) return "Currently not offered";
  std::string text = "Terms offered: ";
  if (IsYearLongCourse(record)) return text + TermNames[record.CourseTermType];
  const SectionsByTerm sections = CountSectionsByTerm(course);
  for (int term = Term::Year; term <= Term::YrTri; ++term)
    if (sections[term]) text += Fmt("%s  ", TermNames[term]);
  return text;
}

// A row for each forced request, and one for all the free ones of a student.
std::vector<Row> rowsOf(const std::vector<Seat>& seats) {
  std::vector<Row> rows;
  int lastWithFreeRequest = 0;
  for (const Seat& seat : seats) {
    const TermType forced = lockedTerm(*seat.slot);
    if (!forced && seat.student.slot == lastWithFreeRequest) continue;
    if (!forced) lastWithFreeRequest = seat.student.slot;
    rows.push_back({static_cast<int>(rows.size()) + 1, *seat.student.summary, forced});
  }
  return rows;
}

void CourseRegistrationList(const std::vector<int>& courses) {
  const auto run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  const Seats seats(members(*run));
  TableReport<Row> report(columns,
                          {.name = "Course Registration", .none = "Nobody is registered for the chosen courses."});
  for (const int course : courses) {
    if (seats.of(course).empty()) continue;
    report.newPage({Fmt("%3d  %20s         Registration list         %s", course, allCourses[course].CourseName.c_str(),
                        termsOffered(course).c_str())});
    report.add(rowsOf(seats.of(course)));
  }
  report.preview();
}
}  // namespace
}  // namespace scheduling

void CourseRegistrationCommand() {
  if (!MayRead(Right::Schedules) || !LoadCourseData()) return;
  const auto courses = CourseChoiceDialog("Course Registration");
  if (courses && LoadForCourseReport()) scheduling::CourseRegistrationList(*courses);
}
