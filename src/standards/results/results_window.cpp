#include "standards/results/results_window.h"

#include "platform/alerts.h"
#include "platform/dates.h"
#include "platform/dialogs.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "session/read_only.h"
#include "session/session.h"
#include "session/student_index.h"
#include "standards/results/result_dialog.h"
#include "standards/results/result_list.h"
#include "students/student_values.h"
#include "students/windows/navigator.h"

namespace {
using namespace standards;

enum : ItemId {
  done = 1,
  deleteButton = 1061,
  editButton = 1062,
  saveButton = 1063,
  addStandardButton = 1064,
  addBenchmarkButton = 1065,
  findField = 1101,
  nameText = 2501,
  gradeText = 2502,
  birthText = 2503,
  numberText = 2504,
  resultList = 2601,
  columnTitles = 2602,
  gradePopup = 2701,
  readOnlyLabel = 2702,
  studentBar = 2800
};
constexpr int gradeMenu = 7800, sizeSlot = 39;

void showName(int recordNumber) {
  const StudentSummaryRecord& s = MemoryList[recordNumber];
  DlgItem_SetText(numberText, std::to_string(s.StudentID));
  DlgItem_SetText(nameText, FormatStudentName_LastFirstM(s));
  DlgItem_SetText(gradeText, GradeCodeText(s.Grade));
  const int age = Date_AgeInYears(s.BirthMonth, s.BirthDate, s.BirthYear);
  DlgItem_SetText(birthText,
                  s.BirthMonth ? Fmt("%02d/%02d/%04d (%d)", s.BirthMonth, s.BirthDate, s.BirthYear, age) : "");
}

class ResultsWindow {
 public:
  ResultsWindow(const SBDefinitions& definitions, bool editable) : definitions_(definitions), editable_(editable) {
    ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::StandardsAndBenchmarks, "standards"));
    for (const ItemId button : {addStandardButton, addBenchmarkButton}) DlgItem_Enable(button, editable);
    Dlg_MapKey(Key::Return, editButton, resultList);
  }

  void run() {
    if (!navigator_.Start()) return;
    DlgItem_SelectText(findField);
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    do {
      DlgItem_Enable(saveButton, changed_);
      for (const ItemId button : {editButton, deleteButton}) DlgItem_Enable(button, editable_ && list_.selected() >= 0);
    } while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    if (const Navigator::Did did = navigator_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    if (hit == done) return leave() ? Then::Close : Then::Stay;
    if (!editable_) return Then::Stay;
    if (hit == saveButton && save()) DlgItem_SelectText(findField);
    if (hit == addStandardButton || hit == addBenchmarkButton) add(hit);
    if (hit == editButton && list_.selected() >= 0) edit();
    if (hit == deleteButton && list_.selected() >= 0) remove();
    return Then::Stay;
  }

  bool show(int recordNumber) {
    showName(recordNumber);
    const int grade = MemoryList[recordNumber].Grade;
    proposed_ = {.term = term_,
                 .gradeLevel = static_cast<std::int16_t>(grade == AdultGrade ? 0 : grade),
                 .year = static_cast<std::int16_t>(CurrentSchoolYear % 100),
                 .date = Date_Today(),
                 .stuRefNum = StuRefNumOf(recordNumber)};
    std::optional<std::vector<SBResult>> results = ReadStudentSBResults(proposed_.stuRefNum);
    if (results) list_.show(stored_ = std::move(*results));
    return results.has_value();
  }

  bool leave() {
    const std::string name = FormatStudentName_LastFirst(MemoryList[navigator_.Student()]);
    if (AskSaveChanges(changed_, [&] { return save(); }, {.whose = name}) == Leaving::Stay) return false;
    changed_ = false;
    return true;
  }

  bool save() {
    std::vector<SBResult> results = list_.results();
    if (changed_ && SaveStudentSBResults(proposed_.stuRefNum, stored_, results)) {
      list_.show(stored_ = std::move(results));
      changed_ = false;
    }
    return !changed_;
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
    if (Alert_Question(Alert::Delete, {"this student benchmark record"}) != Answer::Yes) return list_.deselect();
    list_.show(withoutSelected());
    changed_ = true;
  }

  const SBDefinitions& definitions_;
  const bool editable_;
  DlgScope dialog_{384};
  StudentResultList list_{resultList, columnTitles, {.doubleClick = editButton}, definitions_};
  StudentNavigator navigator_{{.leave = [this] { return leave(); },
                               .preview = showName,
                               .show = [this](int recordNumber) { return show(recordNumber); }},
                              gradePopup,
                              gradeMenu,
                              findField,
                              studentBar};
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
