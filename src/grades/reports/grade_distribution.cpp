#include "grades/reports/grade_distribution.h"

#include <map>

#include "grades/reports/given_grades.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/joined.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/course_table.h"
#include "staff/teachers_rooms.h"

namespace grades {
namespace {
// What most districts call the counted grades, by grade number. Only the text file uses these names.
constexpr const char* usualNames[] = {"NONE", "I", "F",  "D-", "D", "D+", "C-", "C", "C+",
                                      "B-",   "B", "B+", "A-", "A", "A+", "U",  "S"};
constexpr int countedGrades = std::size(usualNames);

struct Row {
  std::string name;
  std::string course;  // its number
  std::array<int, countedGrades> counts{};
};
using Distribution = std::array<std::vector<Row>, 3>;  // by course, grade level and teacher

std::optional<GradesAndTerms> rangeDialog() {
  constexpr ItemId termList = 2601;
  const DlgScope dialog(161);
  GradesAndTerms range;
  GradesAndTermsItems items(termList, range);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (items.Accept(hit) && hit == OK) break;
  }
  range.putInOrder();
  return range;
}

Distribution count(const std::vector<GivenGrade>& all) {
  std::map<int, decltype(Row::counts)> courses, levels, teachers;
  for (const GivenGrade& given : all) {
    const std::optional<int> teacher = GetSectionTeacher(given.course, given.section);
    if (!teacher || given.grade >= countedGrades) continue;
    ++courses[given.course][given.grade];
    ++levels[given.student->Grade][given.grade];
    ++teachers[*teacher][given.grade];
  }
  Distribution rows;
  auto& [byCourse, byLevel, byTeacher] = rows;
  for (const auto& [n, counts] : courses) byCourse.push_back({allCourses[n].CourseName.str(), num(n), counts});
  for (const auto& [n, counts] : levels) byLevel.push_back({Fmt("Grade %2d", n), "", counts});
  for (const auto& [n, counts] : teachers) byTeacher.push_back({CurrentAdminInfo->TeacherNames[n].str(), "", counts});
  return rows;
}

std::vector<ListColumn<Row>> printedColumns() {
  std::vector<ListColumn<Row>> columns{{"", 16, Align::Left, &Row::name}, {"", 3, Align::Right, &Row::course}};
  for (int grade = countedGrades - 1; grade >= 0; --grade)
    columns.push_back({grade == 0 ? "None" : Str_Trim(GradeValueOf(grade).Name), 3, Align::Right,
                       [=](const Row& row) { return row.counts[grade] == 0 ? "." : num(row.counts[grade]); }});
  return columns;
}

void writeFile(const Distribution& distribution) {
  const auto nameOf = [](const Row& row) { return row.course.empty() ? row.name : row.name + " " + row.course; };
  std::vector<ListColumn<Row>> columns{{"Course/Grade/Teacher", 0, {}, nameOf}};
  for (int grade = countedGrades - 1; grade >= 0; --grade)
    columns.push_back({usualNames[grade], 0, {}, [=](const Row& row) { return num(row.counts[grade]); }});
  WriteTextFile(columns, Joined<std::vector<Row>>(distribution), "Grade Distribution", "\r", ErrorCreatingTextFile);
}
}  // namespace
}  // namespace grades

void RunGradeDistribution() {
  using namespace grades;
  const std::optional<GradesAndTerms> range = rangeDialog();
  if (!range || !LoadForCourseReport() || !ReadGradeNames()) return;
  const std::optional<StudentRun> run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  const Distribution distribution = count(givenGrades(*run, *range, &ScheduleSlot::first));
  TableReport<Row> report(
      printedColumns(),
      {.name = "Grade Distribution",
       .titles = {Fmt("Grade Distribution            Grade level %d to %d.", range->fromGrade, range->toGrade)},
       .none = "There are no grades for the chosen terms.",
       .textFile = [&] { writeFile(distribution); }});
  for (const std::vector<Row>& rows : distribution) {
    report.add(rows);
    report.gap();
  }
  report.preview();
}
