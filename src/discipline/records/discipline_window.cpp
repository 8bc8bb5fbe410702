#include "discipline/records/discipline_window.h"

#include <algorithm>

#include "discipline/records/record_dialog.h"
#include "discipline/records/removal_pane.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/student_frame.h"

namespace discipline {
namespace {
constexpr ItemId nameLabel = 2701, numberLabel = 2702, gradeLabel = 2703, recordList = 2601, newButton = 1061,
                 editButton = OK, deleteButton = 1062;
constexpr std::size_t mostRecords = 150;  // per student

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

class DisciplineWindow : public StudentFrame {
 public:
  explicit DisciplineWindow(const DisciplineCodeTables& codes)
      : StudentFrame({.id = 178, .sizeSlot = 13, .grades = 2704, .done = 1063, .save = 0}), codes_(codes) {
    Dlg_MapKey(Key::Return, editButton, recordList);
  }

 private:
  Then handle(ItemId hit) override {
    const Row* selected = records_.Selected();
    if (hit == newButton && mayAdd()) return add();
    if (hit == editButton && selected) return edit(*selected);
    if (hit == deleteButton && selected) return remove(*selected);
    if (removals_->accept(hit)) DlgItem_SelectText(find);
    return Then::Stay;
  }

  void showHead(const StudentSummaryRecord& student) override {
    DlgItem_SetTextNoFocus(nameLabel, FormatStudentName_LastFirstM(student));
    DlgItem_SetTextNoFocus(numberLabel, std::to_string(student.StudentID));
    DlgItem_SetTextNoFocus(gradeLabel, GradeCodeText(student.Grade));
  }

  bool show() override {
    const std::uint32_t stuRefNum = student().StuRefNum;
    if (stuRefNum == 0) {
      WarningBox("Unable to read Discipline record.");
      return false;
    }
    const auto records = LoadDisciplineRecords({.stuRefNum = stuRefNum});
    if (!records) return false;
    list(*records);
    return removals_->show(recordNumber());
  }

  void list(const std::vector<DisciplineRec>& records) {
    std::vector<Row> rows;
    for (const DisciplineRec& record : records) rows.push_back({record, static_cast<int>(rows.size()) + 1});
    records_.Show(std::move(rows));
    List_SelectRow(records_, records.empty() ? -1 : 0);
  }

  Then showWith(std::int32_t recordNum) {  // selects it, or the record that took its place
    const int place = std::max(List_FirstSelected(records_), 0);
    if (showAgain() == Then::Close) return Then::Close;
    const auto row = std::ranges::find(records_.Rows(), recordNum, &Row::RecordNum);
    List_SelectRow(records_,
                   row == records_.Rows().end() ? std::min(place, List_CountRows(records_) - 1) : row->number - 1);
    DlgItem_SelectText(find);
    return Then::Stay;
  }

  bool mayAdd() const { return MayChange(Right::Discipline) && records_.Rows().size() < mostRecords; }

  void showMore() override {
    DlgItem_Enable(newButton, mayAdd());
    DlgItem_Enable(editButton, records_.Selected());
    DlgItem_Enable(deleteButton, records_.Selected() && MayChange(Right::Discipline));
  }

  Then add() {
    const Seconds1904 now = Date_Now();
    const DisciplineRec record{.StuRefNum = student().StuRefNum, .DateAndTime = now - now % 60};
    return showWith(EditDisciplineRecord(record, 0, student(), codes_));
  }

  Then edit(const Row& row) { return showWith(EditDisciplineRecord(row, row.number, student(), codes_)); }

  Then remove(const Row& row) {
    const std::string what = Fmt("#%d, %s (this record)", row.number, Date_ToText(row.DateAndTime).c_str());
    if (Alert_Question(Alert::Delete, {what}) != Answer::Yes) return Then::Stay;
    const std::int32_t recordNum = row.RecordNum;
    RemoveDisciplineRecord(row);
    return showWith(recordNum);
  }

  const DisciplineCodeTables& codes_;
  RowList<Row> records_{recordList, columnsOf(codes_), {.doubleClick = editButton}};
  std::unique_ptr<RemovalPane> removals_ = RemovalPane::ofState();
};
}  // namespace
}  // namespace discipline

void OpenDisciplineWindow() {
  if (const auto codes = OpenDiscipline()) discipline::DisciplineWindow(*codes).run();
}
