#include "grades/rank/class_rank_report.h"

#include <algorithm>

#include "grades/period_choice.h"
#include "grades/rank/class_rank.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/popups.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/district_rules.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"

namespace {
struct Row {
  RunStudent student;
  ClassRank rank;
  Gpa sum;
  double earned;
};
using Cell = std::function<std::string(const Row&)>;

std::string nameOf(const Row& row) { return FormatStudentName_LastFirst(*row.student.summary); }
std::string placeOf(const Row& row) {
  return row.rank.place == 0 ? "Unable to Rank" : Fmt("%d/%d", row.rank.place, row.rank.of);
}
std::string percentileOf(const Row& row) { return row.rank.place == 0 ? "" : Fmt("%2d", row.rank.percentile()); }
std::string earnedOf(const Row& row) { return Fmt("%7.3f", row.earned); }
std::string gpaOf(const Row& row) { return Fmt("%7.*f", District_GpaDecimals(), row.sum.gpa); }
Cell previous(float StuSchedGradesRec::*value, int width) {
  return [=](const Row& row) { return Fmt("%*.3f", width, row.student.grades->*value); };
}
Cell total(double Gpa::*value, int width) {
  return [=](const Row& row) { return Fmt("%*.3f", width, row.sum.*value); };
}

// clang-format off
const std::vector<ListColumn<Row>> printedColumns{
    {"Name",    22, Align::Left,  nameOf},
    {"Rank",    8,  Align::Right, placeOf},
    {"%tile",   4,  Align::Right, percentileOf},
    {"Prev",    7,  Align::Right, previous(&StuSchedGradesRec::earned, 0),      "Credit Earned"},
    {"Total",   7,  Align::Right, earnedOf,                                     "Credit Earned"},
    {"Prev",    7,  Align::Right, previous(&StuSchedGradesRec::attempted, 0),   "Credit Att"},
    {"Total",   7,  Align::Right, total(&Gpa::attempted, 0),                    "Credit Att"},
    {"Prev",    7,  Align::Right, previous(&StuSchedGradesRec::gradePoints, 0), "Grade Points"},
    {"Total",   7,  Align::Right, total(&Gpa::points, 0),                       "Grade Points"},
    {"CUM GPA", 8,  Align::Right, gpaOf}};

std::vector<ListColumn<Row>> fileColumns(TermType term) {
  return {{"Name",             0, {}, [](const Row& row) { return nameOf(row).substr(0, 22); }},
          {"Grade",            0, {}, [](const Row& row) { return Fmt("%2d", row.student.summary->Grade); }},
          {"End of Term",      0, {}, [=](const Row&) { return TermNames[term]; }},
          {"Rank",             0, {}, placeOf},
          {"%tile",            0, {}, percentileOf},
          {"Prev Cred Earned", 0, {}, previous(&StuSchedGradesRec::earned, 7)},
          {"Tot Cred Earned",  0, {}, earnedOf},
          {"Prev Cred Att",    0, {}, previous(&StuSchedGradesRec::attempted, 7)},
          {"Tot Cred Att",     0, {}, total(&Gpa::attempted, 7)},
          {"Prev Gr Pts",      0, {}, previous(&StuSchedGradesRec::gradePoints, 8)},
          {"Tot Gr Pts",       0, {}, total(&Gpa::points, 8)},
          {"Cum GPA",          0, {}, gpaOf}};
}
// clang-format on

std::vector<Row> rowsOf(const StudentRun& run, std::span<const int> students, const ClassRanks& ranks, TermType term) {
  std::vector<Row> rows;
  for (const int recordNumber : students) {
    const RunStudent student = run.at(recordNumber);
    if (!student.summary->IsRanked) continue;
    const double earned = credits(*student.grades, term, student.summary->Grade);
    rows.push_back({student, ranks.of(recordNumber), GpaForClassRank(student, term),
                    term == Term::None ? Num_RoundDecimals(earned, 3) : earned});
  }
  return rows;
}

int firstRankedGrade() {  // the dialog's default: a high school has no grade 0
  constexpr int highest = 12;
  int grade = 0;
  const auto isRanked = [&](const StudentSummaryRecord& s) {
    return IsActiveStudentInBuilding(s) && s.IsRanked && s.Grade == grade;
  };
  while (grade <= highest && std::ranges::none_of(MemoryList, isRanked)) ++grade;
  return grade > highest ? 0 : grade;
}
}  // namespace

std::optional<ClassRankEndOfChoice> ClassRankEndOfDialog(AskGrade askGrade) {
  constexpr ItemId gradePopup = 2701, beginningOfYear = 2401;
  constexpr int gradeMenu = 2200;
  const DlgScope dialog(160);
  PeriodChoice period({.popup = 2702, .firstRadio = beginningOfYear + 1});
  int gradeItem = firstRankedGrade() + 1;
  Popup_Show(gradePopup, gradeMenu, gradeItem);
  DlgItem_Show(gradePopup, askGrade == AskGrade::Yes);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (hit == OK) break;
    if (hit == gradePopup) Popup_TrackAtItem(hit, gradeItem);
    period.Accept(hit);
  }
  return ClassRankEndOfChoice{DlgItem_GetCheck(beginningOfYear) ? Term::None : period.Confirm(), gradeItem - 1};
}

void ClassRankReport(TermType term, int grade) {
  const std::optional<StudentRun> run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  const ClassRanks ranks = ComputeClassRank(*run, term);
  const std::vector<Row> byPlace = rowsOf(*run, ranks.inOrder(grade), ranks, term);
  if (byPlace.empty()) return WarningBox("No students found in the selected grade level.");
  std::vector<Row> byName = byPlace;
  std::ranges::stable_sort(byName, CompareStudents_Name, [](const Row& row) { return row.student.slot; });

  const std::string name = "Class Rank";
  const std::string when = term == Term::None ? "beginning of the year" : Fmt("end of %s", TermNames[term]);
  TableReport<Row> report(printedColumns, {.name = name, .textFile = [&] {
                                             WriteTextFile(fileColumns(term), byPlace, name, "\r",
                                                           IoErrorCreatingTextFile);
                                           }});
  report.newPage({Fmt("Grade %d Class Rank at the %s.", grade, when.c_str())});
  report.add(byPlace);
  report.newPage({Fmt("Grade %d Class Rank at %s.", grade, when.c_str())});
  report.add(byName);
  report.preview();
}

void RunClassRank() {
  const auto choice = ClassRankEndOfDialog(AskGrade::Yes);
  if (choice && LoadForCourseReport() && ReadGradeNames()) ClassRankReport(choice->term, choice->grade);
}
