#include "scheduling/class_lists/class_lists.h"

#include <algorithm>

#include "grades/comments/teacher_comments.h"
#include "grades/vocabulary/grade_columns.h"
#include "grades/vocabulary/grade_values.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "scheduling/report_options.h"
#include "scheduling/schedule_slots.h"
#include "scheduling/term_choice.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
struct Class : ListSection {
  std::vector<Seat> seats;

  const NewCoursesStruct& record() const { return allCourses[course]; }
  TermType term() const { return GetSectionTermCode(course, section); }
  std::string termText() const {
    return IsYearLongCourse(record()) ? Fmt("Year (%s)", TermNames[term()]) : TermNames[term()];
  }
  std::string periodText() const { return "Period   " + FormatSectionPeriod(course, section); }
  std::vector<HeadedColumn> gradeColumns() const { return GradeColumnsForClassList(term(), record()); }
};

std::vector<Class> classesWithStudents(const StudentRun& run, const ClassListOptions& options) {
  const Seats seats(members(run));
  std::vector<Class> classes;
  for (const ListSection& chosen : ChosenSections(options))
    if (auto students = seats.in(chosen.course, chosen.section); !students.empty())
      classes.push_back({chosen, std::move(students)});
  return classes;
}

std::string gradeText(const Seat& seat, GradeColumn column, const char* none) {
  const int grade = gradeIn(seat.slot->first, column);
  return grade ? Fmt("%2s", GradeValueOf(grade).Name.c_str()) : none;
}

std::string commentText(const Seat& seat, const char* none) {
  const int comment = seat.slot->first.comment[TermComment];
  return comment ? TeacherCommentText(comment) : none;
}

// A cell for each term, whether the class has a grade for it or not; then the exam and the comment.
void addGradeCells(std::vector<std::string>& cells, const Seat& seat, const std::vector<HeadedColumn>& columns) {
  const auto add = [&](auto column) {
    cells.push_back(column == columns.end() ? "" : gradeText(seat, column->column, ""));
  };
  for (int term = Term::Year; term <= Term::YrTri; ++term)
    add(std::ranges::find(columns, term, &HeadedColumn::heading));
  add(std::ranges::find(columns, GradeColumn::Exam, &HeadedColumn::column));
  cells.push_back(commentText(seat, ""));
}

void ExportClassLists(const std::vector<Class>& classes, const ClassListOptions& options) {
  const auto file = AskOutputFile("Class Lists", "Save Text file as:");
  if (!file) return;
  FileWriter writer(options.GradeVerification ? Join::Tab : Join::TabAfterEach, "\r");
  std::vector<std::string> cells{"CourseNum", "CourseName",  "TeacherName", "Room",  "PeriodNum",
                                 "Term",      "StudentName", "StudentNum",  "Grade", "Advisor"};
  if (options.GradeVerification) {
    cells.insert(cells.end(), &TermNames[Term::Year], &TermNames[Term::YrTri + 1]);
    cells.insert(cells.end(), {"Ex", "CM"});
  }
  if (!classes.empty()) writer.add(cells);
  for (const Class& listed : classes) {
    const std::vector<HeadedColumn> columns = listed.gradeColumns();
    for (const Seat& seat : listed.seats) {
      const StudentSummaryRecord& student = *seat.student.summary;
      cells = {num(listed.course),
               listed.record().CourseName.str(),
               GetSectionTeacherName(listed.course, listed.section),
               GetSectionRoomName(listed.course, listed.section),
               listed.periodText(),
               listed.termText(),
               FormatStudentName_LastFirst(student),
               num(student.StudentID),
               GradeCodeText(student.Grade),
               AdvisorText(student)};
      if (options.GradeVerification) addGradeCells(cells, seat, columns);
      writer.add(cells);
    }
  }
  writer.save(*file, ErrorCreatingTextFile);
}

std::string sectionLine(const Class& listed) {
  return Fmt("%3d  %20s    %-16s   %-16s       %s      %s    %s", listed.course, listed.record().CourseName.c_str(),
             GetSectionTeacherName(listed.course, listed.section).c_str(),
             GetSectionRoomName(listed.course, listed.section).c_str(), listed.periodText().c_str(),
             listed.termText().c_str(), Sect_DaysMetToText(listed.course, listed.section).c_str());
}

// Each class is its own table, because their grades differ.
Report classList(const Class& listed, const ReportDescription& description, const ClassListOptions& options) {
  std::vector<TableText::Column> headings{
      {"", 3, Align::Right}, {"", 26, Align::Left}, {"", 9, Align::Right}, {"", 4, Align::Center}};
  const std::vector<HeadedColumn> columns = options.GradeVerification ? listed.gradeColumns() : decltype(columns)();
  for (const HeadedColumn& column : columns)
    headings.push_back({column.column == GradeColumn::Exam ? "Ex" : TermShortNames[column.heading], 3, Align::Left});
  if (options.GradeVerification) headings.push_back({"CM", 20, Align::Left});

  Report report(description, std::move(headings));
  report.newPage({{sectionLine(listed), 0, Align::Left, Bold}});
  for (int number = 0; const Seat& seat : listed.seats) {
    const StudentSummaryRecord& student = *seat.student.summary;
    std::vector<ReportCell> cells{{num(++number)},
                                  {FormatStudentName_LastFirst(student)},
                                  {num(student.StudentID)},
                                  {GradeCodeText(student.Grade)}};
    for (const HeadedColumn& column : columns) cells.push_back({gradeText(seat, column.column, "__")});
    if (options.GradeVerification) cells.push_back({commentText(seat, "__")});
    report.addCells(std::move(cells));
    report.gap(0.5);
  }
  return report;
}
}  // namespace
}  // namespace scheduling

void PrintClassLists(const ClassListOptions& options) {
  using namespace scheduling;
  if (options.GradeVerification && !(MayRead(Right::Grades) && ReadGradeNames() && LoadStudentComments())) return;
  const auto run = StudentRun::load(options.GradeVerification ? Rows::Schedules : Rows::Sections);
  if (!run) return;
  const std::vector<Class> classes = classesWithStudents(*run, options);
  const ReportDescription description{
      .name = "Class Lists",
      .none = Fmt("None of the chosen classes has students in %s.", TermNames[options.term()]),
      .textFile = [&] { ExportClassLists(classes, options); }};
  Report report = classes.empty() ? Report(description) : classList(classes.front(), description, options);
  for (std::size_t n = 1; n < classes.size(); ++n) report.append(classList(classes[n], description, options));
  report.preview();
}

void ClassListsCommand() {
  if (!MayRead(Right::Schedules) || !scheduling::loadCoursesAndTeachers()) return;
  const TermChoice today = TermChoice_Default();
  ClassListOptions options{.MarkingSystem = today.structure + 1, .GradingPeriod = today.term};
  if (ClassListsDialog(options) && LoadForCourseReport()) PrintClassLists(options);
}
