#include "scheduling/prerequisites/check_reports.h"

#include "grades/vocabulary/grade_values.h"
#include "platform/alerts.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "scheduling/course_columns.h"
#include "scheduling/prerequisites/check.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"
#include "students/windows/which_students_dialog.h"

namespace scheduling {
namespace {
constexpr const char *ForAStudent = "Prerequisites Check for a Student", *Overview = "Prerequisites Check Overview",
                     *AllMet = "All selected students have met their prerequisites";

struct Lack {
  int recordNumber, course;
  const StudentSummaryRecord& student() const { return MemoryList[recordNumber]; }
};

std::string studentNumber(const Lack& lack) { return std::to_string(lack.student().StudentID); }
std::string lastAndFirst(const Lack& lack) { return FormatStudentName_LastFirst(lack.student()); }
std::string gradeLevel(const Lack& lack) { return GradeLevelText(lack.student()); }

// clang-format off
const std::vector<ListColumn<Lack>> overviewColumns{
    {"Stu ID", 12, Align::Right, studentNumber},
    {"Grade",   8, Align::Right, [](const Lack& lack) { return std::to_string(lack.student().Grade); }},
    {"Name",   40, Align::Left,  [](const Lack& lack) { return FormatStudentName_Full(lack.student()); }}};
const std::vector<ListColumn<Lack>> overviewFile{
    {.title = "Stu ID#", .text = studentNumber},
    {.title = "Grade",   .text = gradeLevel},
    {.title = "Name",    .text = lastAndFirst}};
const std::vector<ListColumn<Lack>> studentFile{
    {.title = "Stu ID#",       .text = studentNumber},
    {.title = "Name",          .text = lastAndFirst},
    {.title = "Grade",         .text = gradeLevel},
    {.title = "Course Number", .text = [](const Lack& lack) { return Fmt("%03d", lack.course); }},
    {.title = "Course Name",   .text = [](const Lack& lack) { return CourseNameOf(lack.course); }}};
// clang-format on

// Asks which students. None: canceled, or the user knows why not.
std::optional<std::vector<Lack>> check(const char* title, ScheduleMeets rule) {
  const std::vector<int> students = MayRead(Right::Schedules) ? WhichStudentsDialog(title) : std::vector<int>();
  if (students.empty() || !LoadCourseData() || !ReadGradeNames()) return {};
  const auto groups = LoadPrerequisites();
  const auto tables = groups ? TranscriptTables::loadForStudents() : std::nullopt;
  const auto transcripts = tables ? StudentTranscripts::loadRecords(*tables, students) : std::nullopt;
  const auto run = transcripts ? StudentRun::load(Rows::Schedules) : std::nullopt;
  if (!run) return {};
  std::vector<Lack> lacks;
  for (const int student : students)
    for (const int course : coursesLackingPrerequisites(*groups, rule, *run->at(student).grades, *tables,
                                                        transcripts->of(StuRefNumOf(student)).lines))
      lacks.push_back({student, course});
  return lacks;
}

ReportLine studentLine(const StudentSummaryRecord& student) {
  return {{"Name"},
          {FormatStudentName_Full(student), 7, Align::Left, Bold},
          {Fmt("Student # %d", student.StudentID), 45},
          {"Grade " + GradeCodeText(student.Grade), 66},
          {Fmt("Graduation Year %d", CurrentSchoolYear + 13 - student.Grade), 0, Align::Right}};
}
}  // namespace
}  // namespace scheduling

void PrereqCheckForStudentsCommand() {
  using namespace scheduling;
  const auto lacks = check(ForAStudent, ScheduleMeets::ThisYearsUnlessFailed);
  if (!lacks) return;
  Report report({.name = ForAStudent, .titles = {"Prerequisites Check"}, .textFile = [&] {
                   WriteTextFile(studentFile, *lacks, ForAStudent, "\r", IoErrorCreatingTextFile);
                 }});
  if (lacks->empty()) report.line({AllMet, 10});
  for (const auto ofStudent : Groups_Of(*lacks, &Lack::recordNumber)) {
    report.newPage({studentLine(ofStudent.front().student()), ReportRule::Double});
    report.line({"Insufficient prerequisites for these courses", 5});
    report.gap();
    for (const Lack& lack : ofStudent)
      report.line({Fmt("%03d  %s", lack.course, CourseNameOf(lack.course).c_str()), 8});
  }
  report.preview();
}

void PrereqCheckOverviewCommand() {
  using namespace scheduling;
  const auto lacks = check(Overview, ScheduleMeets::AnyEntry);
  if (!lacks) return;
  std::vector<Lack> students;
  for (const auto ofStudent : Groups_Of(*lacks, &Lack::recordNumber)) students.push_back(ofStudent.front());
  TableReport<Lack> report(
      overviewColumns,
      {.name = Overview,
       .titles = {"Students with Insufficient Prerequisites for at least one course"},
       .none = AllMet,
       .textFile = [&] { WriteTextFile(overviewFile, students, Overview, "\r", IoErrorCreatingTextFile); }});
  report.add(students);
  report.preview();
}
