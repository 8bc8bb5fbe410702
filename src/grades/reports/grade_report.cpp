#include "grades/reports/grade_report.h"

#include "grades/reports/given_grades.h"
#include "grades/vocabulary/grade_values.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace grades {
namespace {
enum class PrintOrder { ByStudent = 1, ByTeacher, ByBoth };
struct Options {
  GradesAndTerms range;
  PrintOrder order = PrintOrder::ByStudent;
  std::vector<int> grades;  // their numbers
};

std::optional<Options> optionsDialog(const std::string& title) {
  constexpr ItemId orders = 2401, gradeList = 2601, termList = 2602;
  constexpr int sizeSlot = 5;
  const DlgScope dialog(162);
  Win_SetTitle(dialog, title);
  Options options;
  GradesAndTermsItems range(termList, options.range);
  Radio_Check(orders, static_cast<int>(options.order));
  CellList grades(gradeList, nullptr);
  for (int number = 0; const GradeValueRow& grade : CurrentAdminInfo->GradeValues)
    List_AddRow(grades, Fmt("%02d   %s", number++, grade.Name.c_str()));
  List_AllowMany(grades);
  Win_RememberSize(dialog, Preferences.WindowGrowth[sizeSlot]);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (!range.Accept(hit) || hit != OK) continue;
    if (List_FirstSelected(grades) >= 0 && !options.range.terms.empty()) break;
    WarningBox("Select at least one grade, and one term that it was given for.");
  }
  options.range.putInOrder();
  options.order = static_cast<PrintOrder>(Radio_Get(orders, 3));
  options.grades = List_SelectedRows(grades);
  return options;
}

using Row = GivenGrade;
int teacherOf(const Row& row) { return GetSectionTeacher(row.course, row.section).value_or(0); }

std::string nameOf(const Row& row) { return FormatStudentName_LastFirst(*row.student); }
std::string numberOf(const Row& row) { return Fmt("%9d", row.student->StudentID); }
std::string levelOf(const Row& row) { return Fmt("%2d", row.student->Grade); }

std::vector<ListColumn<Row>> columns(const char* periodTitle) {
  return {{"Name", 24, Align::Left, nameOf},
          {"Number", 9, Align::Right, numberOf},
          {"Grade", 7, Align::Center, levelOf},
          {"Mark", 5, Align::Left, [](const Row& row) { return GradeValueOf(row.grade).Name.str(); }},
          {"Course", 18, Align::Left, [](const Row& row) { return allCourses[row.course].CourseName.str(); }},
          {"Crs #", 5, Align::Right, [](const Row& row) { return Fmt("%3d", row.course); }},
          {periodTitle, 8, Align::Center, [](const Row& row) { return FormatSectionPeriod(row.course, row.section); }},
          {"Teacher", 18, Align::Left, [](const Row& row) { return GetSectionTeacherName(row.course, row.section); }}};
}

void preview(const std::string& title, const Options& options, const std::vector<Row>& rows) {
  const GradesAndTerms& range = options.range;
  TableReport<Row> report(
      columns("Period"),
      {.name = title,
       .titles = {Fmt("%s.    %40sGrade level %d to %d.", title.c_str(), "", range.fromGrade, range.toGrade)},
       .textFile = [&] { WriteTextFile(columns("Section"), rows, title, "\r", ErrorCreatingTextFile); }});
  if (options.order != PrintOrder::ByTeacher) report.add(rows);
  if (options.order != PrintOrder::ByStudent) {
    std::vector<Row> byTeacher = rows;
    std::ranges::stable_sort(byTeacher, {}, teacherOf);
    for (const auto ofOneTeacher : Groups_Of(byTeacher, teacherOf)) {
      report.newPage();
      report.add(ofOneTeacher);
    }
  }
  report.preview();
}

void gradeReport(const std::string& title, WhichSet set) {
  if (!ReadGradeNames()) return;
  const std::optional<Options> options = optionsDialog(title);
  if (!options || !LoadForCourseReport() || !ReadGradeNames()) return;
  const std::optional<StudentRun> run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  std::vector<Row> rows = givenGrades(*run, options->range, set);
  std::erase_if(rows, [&](const Row& row) {
    return !allCourses[row.course].IsReportCard || !std::ranges::binary_search(options->grades, row.grade);
  });
  if (rows.empty())
    WarningBox("No students matched the selection criteria.");
  else
    preview(title, *options, rows);
}
}  // namespace
}  // namespace grades

void RunGradeReport() { grades::gradeReport("Grade Report", &ScheduleSlot::first); }
void RunMidtermGradeReport() { grades::gradeReport("Midterm Grade Report", &ScheduleSlot::midterm); }
