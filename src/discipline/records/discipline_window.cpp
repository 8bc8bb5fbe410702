#include "discipline/records/discipline_window.h"

#include <algorithm>

#include "discipline/records/record_dialog.h"
#include "discipline/records/removal_pane.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/navigator.h"

namespace discipline {
namespace {
constexpr int form = 178, sizeSlot = 13, gradesWithoutAdults = 7800;
constexpr ItemId nameLabel = 2701, numberLabel = 2702, gradeLabel = 2703, gradeChoice = 2704, findField = 1101,
                 scrollBar = 2800, recordList = 2601, newButton = 1061, editButton = OK, deleteButton = 1062,
                 doneButton = 1063;
constexpr std::size_t mostRecords = 150;  // of a student

struct Row : DisciplineRec {
  int number = 0;
};

std::vector<ListColumn<Row>> columnsOf(const DisciplineCodeTables& codes) {
  const auto nameIn = [](const DisciplineCodeNames& names, std::int16_t DisciplineRec::*code) {
    return [&names, code](const Row& row) { return names[row.*code].str(); };
  };
  return {{"#", 3, Align::Right, [](const Row& row) { return std::to_string(row.number); }},
          {"Date", 9, Align::Left, [](const Row& row) { return Date_ToText(row.DateAndTime); }},
          {"Time", 9, Align::Right, [](const Row& row) { return Time_ToText(row.DateAndTime); }},
          {"Violation", 28, Align::Left, nameIn(codes.violations, &Row::ViolationCode)},
          {"Consequence 1", 26, Align::Left, nameIn(codes.consequences, &Row::ConsequenceCode1)},
          {"Consequence 2", 0, Align::Left, nameIn(codes.consequences, &Row::ConsequenceCode2)}};
}

class DisciplineWindow {
 public:
  explicit DisciplineWindow(const DisciplineCodeTables& codes)
      : codes_(codes),
        students_({.leave = [] { return true; },
                   .preview = [](int student) { showHead(student); },
                   .show = [this](int student) { return LoadStudentDisciplineRecords(student); }},
                  gradeChoice, gradesWithoutAdults, findField, scrollBar) {
    Dlg_MapKey(Key::Return, editButton, recordList);
  }

  void run() {
    if (!students_.Start()) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    DlgItem_SelectText(findField);
    do enableButtons();
    while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    const Row* selected = records_.Selected();  // a Find that was still waiting may have led to another student
    if (hit == doneButton) return Then::Close;
    if (hit == newButton && mayAdd()) return add();
    if (hit == editButton && selected) return edit(*selected);
    if (hit == deleteButton && selected) return remove(*selected);
    if (removals_->accept(hit)) DlgItem_SelectText(findField);
    return Then::Stay;
  }

  static void showHead(int student) {
    DlgItem_SetTextNoFocus(nameLabel, FormatStudentName_LastFirstM(MemoryList[student]));
    DlgItem_SetTextNoFocus(numberLabel, std::to_string(MemoryList[student].StudentID));
    DlgItem_SetTextNoFocus(gradeLabel, GradeCodeText(MemoryList[student].Grade));
  }

  bool LoadStudentDisciplineRecords(int student) {
    showHead(student);
    const std::uint32_t stuRefNum = StuRefNumOf(student);
    if (stuRefNum == 0) {
      WarningBox("Unable to read Discipline record.");
      return false;
    }
    const auto records = LoadDisciplineRecords({.stuRefNum = stuRefNum});
    if (!records) return false;
    list(*records);
    return removals_->show(student);
  }

  void list(const std::vector<DisciplineRec>& records) {
    std::vector<Row> rows;
    for (const DisciplineRec& record : records) rows.push_back({record, static_cast<int>(rows.size()) + 1});
    records_.Show(std::move(rows));
    List_SelectRow(records_, records.empty() ? -1 : 0);
  }

  Then showAgain(std::int32_t recordNum) {  // it is selected, or what has taken its place
    const int place = std::max(List_FirstSelected(records_), 0);
    if (!LoadStudentDisciplineRecords(students_.Student())) return Then::Close;
    const auto row = std::ranges::find(records_.Rows(), recordNum, &Row::RecordNum);
    List_SelectRow(records_,
                   row == records_.Rows().end() ? std::min(place, List_CountRows(records_) - 1) : row->number - 1);
    DlgItem_SelectText(findField);
    return Then::Stay;
  }

  bool mayAdd() const { return MayChange(Right::Discipline) && records_.Rows().size() < mostRecords; }

  void enableButtons() const {
    DlgItem_Enable(newButton, mayAdd());
    DlgItem_Enable(editButton, records_.Selected());
    DlgItem_Enable(deleteButton, records_.Selected() && MayChange(Right::Discipline));
  }

  Then add() {
    const StudentSummaryRecord& student = MemoryList[students_.Student()];
    const Seconds1904 now = Date_Now();
    const DisciplineRec record{.StuRefNum = student.StuRefNum, .DateAndTime = now - now % 60};
    return showAgain(EditDisciplineRecord(record, 0, student, codes_));
  }

  Then edit(const Row& row) {
    return showAgain(EditDisciplineRecord(row, row.number, MemoryList[students_.Student()], codes_));
  }

  Then remove(const Row& row) {
    if (Alert_Question(Alert::Delete, {"this record"}) != Answer::Yes) return Then::Stay;
    const std::int32_t recordNum = row.RecordNum;
    RemoveDisciplineRecord(row);
    return showAgain(recordNum);
  }

  DlgScope dialog_{form};
  const DisciplineCodeTables& codes_;
  RowList<Row> records_{recordList, columnsOf(codes_), {.doubleClick = editButton}};
  std::unique_ptr<RemovalPane> removals_ = RemovalPane::ofState();
  StudentNavigator students_;
};
}  // namespace
}  // namespace discipline

void OpenDisciplineWindow() {
  if (const auto codes = OpenDiscipline()) discipline::DisciplineWindow(*codes).run();
}
