#include "testscores/records/test_scores_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "reports/table_report.h"
#include "session/codes/test_codes.h"
#include "session/preferences.h"
#include "session/read_only.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/records/grad_standards.h"
#include "students/student_values.h"
#include "students/windows/student_frame.h"
#include "testscores/records/score_dialog.h"

namespace testscores {
namespace {
constexpr ItemId summaryLabel = 2508, scoreList = 2601, readOnlyLabel = 2702, displayChoice = 2703, deleteButton = 1061,
                 printButton = 1062, editButton = 1064, addButton = 1065;

Seconds1904 proposedDate = 0;  // the one accepted last, for the next new score

enum class Columns { Scores, ResultsOnPaper, ResultsOnScreen };
std::vector<ListColumn<ScoreEntry>> columnsOf(Columns which) {
  using Entry = const ScoreEntry&;
  std::vector<ListColumn<ScoreEntry>> columns{
      {"Test", 48, Align::Left, [](Entry entry) { return FindTestCode(entry.Test.view())->name; }, {}, LongText::Wrap},
      {"Date", 9, Align::Left, [](Entry entry) { return FormatTestScoreDate(entry.Date, entry.DateType); }},
      {"Grade", 5, Align::Right, [](Entry entry) { return entry.Grade.str(); }},
      {"Score", 8, Align::Right, &ScoreEntry::scoreText}};
  if (which != Columns::Scores)
    columns.insert(
        columns.end(),
        {{"%ile", 4, Align::Right, [](Entry entry) { return entry.isMca() ? std::to_string(entry.Result) : ""; }},
         {"Prof", 4, Align::Right, [](Entry entry) { return entry.isMca() ? McaLevelToText(entry.ProfLevel) : ""; }},
         {"Result", 6, Align::Right, [](Entry entry) { return entry.isBst() ? BstResultToText(entry.Result) : ""; }}});
  if (which == Columns::ResultsOnScreen)
    columns.push_back({"Test Name", 10, Align::Left, [](Entry entry) { return entry.TestName.str(); }});
  columns.push_back(
      {"Comment", 0, Align::Left, [](Entry entry) { return entry.TestScoresComment.str(); }, {}, LongText::Wrap});
  return columns;
}

struct Permit {  // to change one of the two tables
  bool demand() const {
    if (!granted) WarningBox(refusal);
    return granted;
  }
  bool granted;
  const char* refusal;
};

class TestScoresWindow : public StudentFrame {
 public:
  TestScoresWindow() : StudentFrame({.id = 293, .sizeSlot = 24}) {
    Dlg_MapKey(Key::Return, editButton, scoreList);
    Dlg_MapKey(Key::Delete, deleteButton, scoreList);
    ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::Grades, "test scores"));
    for (const char* text : {"All Categories", "Selected Categories"}) Combo_Append(displayChoice, text);
    Combo_SetSelection(displayChoice, static_cast<int>(categories()));
  }

 private:
  Then handle(ItemId hit) override {
    if (hit == addButton) add();
    if (hit == editButton && list_.Selected()) edit(*list_.Selected());
    if (hit == deleteButton && list_.Selected()) remove(*list_.Selected());
    if (hit == printButton) print();
    if (hit == displayChoice) {
      Preferences.TestScoreDisplay = Combo_GetSelection(displayChoice) == static_cast<int>(Categories::Selected);
      fillList();
    }
    return Then::Stay;
  }

  static Categories categories() { return Preferences.TestScoreDisplay ? Categories::Selected : Categories::All; }
  const Permit& permitFor(const ScoreEntry& entry) const {
    return entry.isMainResult() ? resultsPermit_ : scoresPermit_;
  }
  std::string summary() const { return ScoresSummary(edited_, categories(), static_cast<int>(list_.Rows().size())); }

  bool show() override {
    proposedGrade_ = std::to_string(student().Grade);
    const std::optional<StudentScores> read = ReadStudentTestScores(student().StuRefNum);
    if (!read) return false;
    edited_ = stored_ = *read;
    fillList();
    List_ScrollToTop(list_);
    return true;
  }

  void fillList() {
    List_SetNone(list_, edited_ == StudentScores{} ? "This student has no test scores."
                                                   : "None of this student's scores is in the categories displayed.");
    list_.Show(ListScores(edited_, categories()));
    List_SelectRow(list_, -1);
    DlgItem_SetTextNoFocus(summaryLabel, summary());
  }

  void showMore() override {
    const ScoreEntry* selected = list_.Selected();
    for (const ItemId button : {editButton, deleteButton})
      DlgItem_Enable(button, selected && permitFor(*selected).granted);
  }

  bool changed() const override { return edited_ != stored_; }
  bool save() override { return SaveStudentTestScores(student().StuRefNum, edited_, stored_); }

  void add() {
    const DateTimeFields now = Date_SecondsToRecord(Date_Now());
    ScoreEntry entry;
    entry.StuRefNum = student().StuRefNum;
    entry.Date = proposedDate ? proposedDate : Date_RecordToSeconds({now.year, now.month, now.day});
    entry.IsUsed = true;
    entry.Grade = proposedGrade_;
    if (const auto added = edit(entry)) proposedGrade_ = added->Grade.str();
  }

  std::optional<ScoreEntry> edit(ScoreEntry entry) {
    if (!EditTestScore(entry, student())) return {};
    if (!permitFor(entry).demand()) return {};
    proposedDate = entry.Date;
    PutScore(edited_, entry);
    fillList();
    return entry;
  }

  void remove(const ScoreEntry& entry) {
    if (!permitFor(entry).demand()) return;
    const std::string name = FindTestCode(entry.Test.view())->name;
    const std::string what = "the score of " + name + ", " + FormatTestScoreDate(entry.Date, entry.DateType);
    if (Alert_Question(Alert::Delete, {what}) != Answer::Yes) return;
    RemoveScore(edited_, entry);
    fillList();
  }

  void print() const {
    constexpr int nameColumn = 20, gradeColumn = 62;
    const ReportLine who{{Fmt("Student #: %d", student().StudentID)},
                         {"Name: " + FormatStudentName_LastFirst(student()), nameColumn},
                         {"Grade: " + GradeCodeText(student().Grade), gradeColumn},
                         {"Birth Date (Age): " + BirthDateAndAgeText(student()), 0, Align::Right}};
    TableReport<ScoreEntry> report(columnsOf(edited_.results.empty() ? Columns::Scores : Columns::ResultsOnPaper),
                                   {.name = "Test Scores", .titles = {" ", who, ReportRule::Black}});
    report.add(list_.Rows());
    report.gap();
    report.line(summary());
    report.preview();
  }

  const Permit scoresPermit_{MayChange(Right::Grades), "Insufficient user privileges to create Test Record."};
  const Permit resultsPermit_{StateSelector == Minnesota && MayChange(Right::StateReporting),
                              "Insufficient user privileges to create MN Test Record."};
  StudentScores stored_, edited_;
  std::string proposedGrade_;
  RowList<ScoreEntry> list_{scoreList,
                            columnsOf(StateSelector == Minnesota ? Columns::ResultsOnScreen : Columns::Scores),
                            {.doubleClick = editButton}};
};
}  // namespace
}  // namespace testscores

void OpenTestScoresWindow() {
  if (!MayRead(Right::Grades) || !EnsureTestScoresTable()) return;
  if (StateSelector != Minnesota || LoadGradStandardsInfo()) testscores::TestScoresWindow().run();
}
