#include "standards/results/results_window.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/course_table.h"
#include "session/read_only.h"
#include "session/session.h"
#include "session/student_index.h"
#include "standards/results/result_dialog.h"
#include "standards/results/result_list.h"
#include "students/student_values.h"
#include "students/windows/student_frame.h"

namespace {
using namespace standards;

enum : ItemId {
  deleteButton = 1061,
  editButton = 1062,
  addStandardButton = 1064,
  addBenchmarkButton = 1065,
  resultList = 2601,
  columnTitles = 2602,
  readOnlyLabel = 2702
};

class ResultsWindow : public StudentFrame {
 public:
  ResultsWindow(const SBDefinitions& definitions, bool editable)
      : StudentFrame({.id = 384, .sizeSlot = 39}), definitions_(definitions), editable_(editable) {
    ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::StandardsAndBenchmarks, "standards"));
    for (const ItemId button : {addStandardButton, addBenchmarkButton}) DlgItem_Enable(button, editable);
    Dlg_MapKey(Key::Return, editButton, resultList);
  }

 private:
  void showMore() override {
    for (const ItemId button : {editButton, deleteButton}) DlgItem_Enable(button, editable_ && list_.selected() >= 0);
  }

  Then handle(ItemId hit) override {
    if (!editable_) return Then::Stay;
    if (hit == addStandardButton || hit == addBenchmarkButton) add(hit);
    if (hit == editButton && list_.selected() >= 0) edit();
    if (hit == deleteButton && list_.selected() >= 0) remove();
    return Then::Stay;
  }

  bool show() override {
    const int grade = student().Grade;
    proposed_ = {.term = term_,
                 .gradeLevel = static_cast<std::int16_t>(grade == AdultGrade ? 0 : grade),
                 .year = static_cast<std::int16_t>(CurrentSchoolYear % 100),
                 .date = Date_Today(),
                 .stuRefNum = student().StuRefNum};
    std::optional<std::vector<SBResult>> results = ReadStudentSBResults(proposed_.stuRefNum);
    if (results) list_.show(stored_ = std::move(*results));
    changed_ = false;
    return results.has_value();
  }

  bool changed() const override { return changed_; }
  bool save() override {
    std::vector<SBResult> results = list_.results();
    return SaveStudentSBResults(proposed_.stuRefNum, stored_, results);
  }

  std::vector<SBResult> withoutSelected() const {
    std::vector<SBResult> others = list_.results();
    others.erase(others.begin() + list_.selected());
    return others;
  }

  void showWith(std::vector<SBResult> others, const SBResult& entered) {
    others.push_back(entered);
    list_.show(std::move(others), &entered);
    proposed_.gradeLevel = entered.gradeLevel;
    changed_ = true;
  }

  void add(ItemId button) {
    proposed_.standard = button == addStandardButton;
    const auto added = AddResultDialog(definitions_, proposed_, list_.results());
    if (!added) return;
    proposed_.term = term_ = added->term;
    showWith(list_.results(), *added);
  }

  void edit() {
    proposed_ = list_.results()[list_.selected()];
    const std::vector<SBResult> others = withoutSelected();
    if (const auto edited = EditResultDialog(definitions_, proposed_, others)) showWith(others, *edited);
  }

  void remove() {
    if (Alert_Question(Alert::Delete, {list_.selectedText() + " (this student benchmark record)"}) != Answer::Yes)
      return list_.deselect();
    list_.show(withoutSelected());
    changed_ = true;
  }

  const SBDefinitions& definitions_;
  const bool editable_;
  StudentResultList list_{resultList, columnTitles, {.doubleClick = editButton}, definitions_};
  std::vector<SBResult> stored_;  // of the student shown, as they were read
  SBResult proposed_;             // for the next one
  decltype(SBResult::term) term_ = "S1";
  bool changed_ = false;
};
}  // namespace

void OpenSBStudentResultsWindow() {
  if (!MayRead(Right::StandardsAndBenchmarks)) return;
  const std::optional<SBDefinitions> definitions = LoadSBDefinitions();
  if (definitions && CheckSBDefinitionsExist(*definitions) && LoadCourseData())
    ResultsWindow(*definitions, MayChange(Right::StandardsAndBenchmarks)).run();
}
