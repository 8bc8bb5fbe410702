#include "grades/gpa/show_gpa.h"

#include "grades/gpa/gpa_detail.h"
#include "grades/period_choice.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "reports/table_report.h"
#include "session/session.h"
#include "students/records/student_records.h"
#include "students/student_values.h"
#include "students/windows/student_picker.h"

namespace {
enum class GpaKind { Term = 1, Year, Cum };
struct Choice {
  int student;  // record number
  TermType term;
  GpaKind kind;
};

std::optional<Choice> choiceDialog() {
  constexpr ItemId studentList = 2601, findField = 1101, kinds = 2407;
  const DlgScope dialog(225);
  PeriodChoice period({.popup = 2701, .firstRadio = 2401});
  Radio_Check(kinds, static_cast<int>(GpaKind::Term));
  CellList students = StudentPicker_Fill(studentList, findField, {.doubleClick = OK});
  List_SetNone(students, "This building has no students.");
  StudentPicker_SelectLast(students);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(OK, StudentPicker_Selected(students) != 0);
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (hit == OK) {
      StudentWindows_BeginWith(StudentPicker_Selected(students));
      return Choice{StudentPicker_Selected(students), period.Confirm(), GpaKind(Radio_Get(kinds, 3))};
    }
    if (hit == studentList) DlgItem_SetTextNoFocus(findField, "");
    if (!StudentPicker_TypeAhead(students, findField, hit)) period.Accept(hit);
  }
}

struct Row {
  std::string term, number, course, weight, grade, value, effectiveWeight, points, note;
};
// clang-format off
const std::vector<ListColumn<Row>> columns{
    {"Tr",        3,  Align::Left,  &Row::term},
    {"#",         3,  Align::Right, &Row::number},
    {"Course",    20, Align::Left,  &Row::course},
    {"Weight",    6,  Align::Right, &Row::weight},
    {"Gr",        3,  Align::Left,  &Row::grade},
    {"Value",     6,  Align::Right, &Row::value},
    {"",          1,  Align::Center, [](const Row& row) { return row.value.empty() ? "" : "*"; }},
    {"Eff Wgt",   7,  Align::Right, &Row::effectiveWeight},
    {"",          1,  Align::Center, [](const Row& row) { return row.value.empty() ? "" : "="; }},
    {"Grade Pts", 9,  Align::Right, &Row::points},
    {"",          22, Align::Left,  &Row::note}};
// clang-format on

std::string figure(double value) { return Fmt("%0.3f", value); }

Row sumsRow(const char* name, const Gpa& sum) {
  return {.course = name, .effectiveWeight = figure(sum.attempted), .points = figure(sum.points)};
}

std::string whyLeftOut(const CumDetailLine& line) {  // empty: it counts
  if (line.Incomplete) return "-Incomplete grade-";
  if (line.CountsInGPA) return line.GradeInGPA ? "" : "-Grade not in GPA-";
  switch (const int start = GpaStartGrade(allCourses[line.section.Course])) {
    case 13: return "-Course not in GPA-";
    case 14: return "-Course is Non-Cum-";
    default: return Fmt("-Cum GPA starts Gr %d-", start);
  }
}

Row rowOf(const CumDetailLine& line) {
  const NewCoursesStruct& course = allCourses[line.section.Course];
  Row row{.term = (isYearLong(line.ColumnTerm, course) ? TermShortNamesLower : TermShortNames)[line.ColumnTerm],
          .number = std::to_string(line.section.Course),
          .course = course.CourseName.str(),
          .grade = GradeValueOf(line.GradeNumber).Name.str(),
          .note = whyLeftOut(line)};
  if (!row.note.empty()) return row;
  row.weight = figure(line.CourseWeight);
  row.value = figure(line.PointValue);
  row.effectiveWeight = figure(line.EffWeight);
  row.points = figure(line.LinePoints);
  return row;
}

struct Calculation {
  Choice choice;
  StudentSummaryRecord student;
  std::vector<Row> rows;
  Gpa sum;  // without the district's bonus

  std::string title() const {
    const char* term = TermNames[choice.term];
    if (choice.kind == GpaKind::Term) return Fmt("%s Term GPA Calculation", term);
    return Fmt("%s GPA Calculation after %s", choice.kind == GpaKind::Year ? "Year" : "Cumulative", term);
  }
  std::string label(const char* ofYear) const {
    return choice.kind == GpaKind::Term ? TermShortNames[choice.term] : choice.kind == GpaKind::Year ? ofYear : "Cum";
  }
  std::string quotient() const { return sum.attempted == 0 ? "-----" : figure(sum.gpa); }
  std::string withBonus() const {  // empty: the district gives none
    const double bonus = DistrictRaisedGradeBonus(sum.raised);
    return bonus == 0 ? "" : Fmt("With %0.3f for raised grades: %0.3f", bonus, sum.gpa + bonus);
  }
};

std::optional<Calculation> calculate(const Choice& choice) {
  Calculation made{.choice = choice};
  StuSchedGradesRec schedule;
  if (ReadStudentRecord_Data(choice.student, false, made.student) == Access::Failed) return {};
  if (!made.student.IsInUse) {
    Alert_Warning(Alert::ThreeLines, {"This student has been deleted by another user.", "Please use the 'Refresh",
                                      "Memory List' option under the 'Edit' menu."});
    return {};
  }
  if (made.student.Grade > 12) {
    WarningBox("The selected student is not in the grade range K-12.");
    return {};
  }
  if (ReadStudentRecord_ScheduleGrades(choice.student, false, schedule) == Access::Failed) return {};

  const Counting counting = choice.kind == GpaKind::Term ? Counting::Period : Counting::ThroughTerm;
  GpaQuery query{choice.term, made.student.Grade, choice.kind == GpaKind::Cum};
  query.districtBonus = false;
  made.sum = gpa(schedule, counting, query);
  std::vector<CumDetailLine> lines = GpaDetailLines(schedule, counting, query);
  std::ranges::stable_sort(lines, ScheduleLineBefore, &CumDetailLine::section);
  query.asOf = Term::None;
  if (query.carriedIn) made.rows.push_back(sumsRow("Previous Year(s):", gpa(schedule, counting, query)));
  std::ranges::transform(lines, std::back_inserter(made.rows), rowOf);
  return made;
}

void print(const Calculation& made) {
  const bool ofTerm = made.choice.kind == GpaKind::Term;
  const std::string what = ofTerm ? Fmt("%s GPA Calculation", TermNames[made.choice.term]) : made.title();
  TableReport<Row> report(columns, {.name = made.title(),
                                    .titles = {Fmt("    %s for : %s       %s%d", what.c_str(),
                                                   FormatStudentName_LastFirst(made.student).c_str(), ofTerm ? "" : "#",
                                                   made.student.StudentID)}});
  report.add(made.rows);
  report.rule();
  report.add(sumsRow("Totals", made.sum), Bold);
  report.gap(2);
  report.line({Fmt("%s GPA  =  %0.3f  /  %0.3f  =  %s", made.label("Year").c_str(), made.sum.points, made.sum.attempted,
                   made.quotient().c_str()),
               0, Align::Center, Bold});
  report.line({made.withBonus(), 0, Align::Center, Bold});
  report.print();
}

void show(const Calculation& made) {
  constexpr ItemId lineList = 2602, printButton = 1061, bonusText = 2508;
  const DlgScope window(226);
  Win_SetTitle(window, made.title());
  const std::pair<ItemId, std::string> texts[] = {{2501, FormatStudentName_LastFirstM(made.student)},
                                                  {2502, std::to_string(made.student.StudentID)},
                                                  {2503, made.label("Yr") + " GPA ="},
                                                  {2504, figure(made.sum.points)},
                                                  {2505, figure(made.sum.attempted)},
                                                  {2507, made.quotient()},
                                                  {bonusText, made.withBonus()}};
  for (const auto& [item, text] : texts) DlgItem_SetText(item, text);
  DlgItem_Show(bonusText, !made.withBonus().empty());
  RowList<Row> list(lineList, columns);
  std::vector<Row> rows = made.rows;
  rows.push_back(sumsRow("Totals", made.sum));
  list.Show(std::move(rows));
  Win_Show(window);
  for (ItemId hit = Dlg_Modal(); hit != OK; hit = Dlg_Modal())
    if (hit == printButton) print(made);
}
}  // namespace

void RunShowGPA() {
  const std::optional<Choice> choice = choiceDialog();
  if (!choice || !LoadGradingTables()) return;
  if (const std::optional<Calculation> made = calculate(*choice)) show(*made);
}
