#include "office/custom/custom_data_window.h"

#include <algorithm>
#include <cctype>
#include <numeric>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"
#include "platform/main_window.h"
#include "reports/table_report.h"
#include "session/draft.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/records/custom_fields.h"
#include "students/records/student_records.h"
#include "students/student_values.h"
#include "students/windows/student_frame.h"

namespace {
constexpr ItemId valueList = 2601, print = 1062, general = 1064, readOnly = 2702, openValue = 97;  // a hit from a key
constexpr int gradesWithAdults = 7801, editStudentData = 310;
constexpr int valueColumn = 1;
constexpr std::int16_t numeric = 2, date = 3;
constexpr const char* noRight = "You do not have read/write access to Student General Data.";

std::string refusal(const CustomFieldDescription& field, std::string& typed) {
  if (field.DataType == numeric && std::ranges::any_of(typed, [](unsigned char c) { return std::isalpha(c); }))
    return Fmt("Invalid number in %s field.  Alphabetic characters are not allowed.", field.ColumnName.c_str());
  if (field.DataType != date) return "";
  Seconds1904 ignored;
  if (Date_FromField(typed, {.year = CurrentSchoolYear}, ignored) > Typed::Valid)
    return Fmt("Invalid date in %s field.  Format must be mm/dd/yy or mm/dd/yyyy.", field.ColumnName.c_str());
  return "";
}

using Texts = std::vector<std::string>;  // by entry of the set

Draft<Texts>::Kind kindOf(const CustomFieldSet& set, int recordNumber) {
  const std::uint32_t stuRefNum = MemoryList[static_cast<std::size_t>(recordNumber)].StuRefNum;
  const auto read = [=, &set](bool) {
    Texts texts;
    return ReadStudentCustomValues(set, stuRefNum, texts) ? std::optional(texts) : std::nullopt;
  };
  const auto write = [=, &set](const Texts& now, const Texts& latest) {
    std::vector<std::optional<std::string>> edited(now.size());
    for (std::size_t n = 0; n < now.size(); ++n)
      if (now[n] != latest[n]) edited[n] = now[n];
    SqlErrorList e;
    return SqlSucceededOrTold(RefuseGoneStudent(e, stuRefNum), e, "") &&
           WriteStudentCustomValues(set, stuRefNum, edited);
  };
  const auto join = [](Texts latest, const Texts& stored, const Texts& now, Overlap& both) {
    for (std::size_t n = 0; n < latest.size(); ++n) latest[n] = JoinValue(latest[n], stored[n], now[n], both);
    return latest;
  };
  return {.what = "this student",
          .right = Right::StudentGeneralData,
          .tables = {&names::Students},
          .key = recordNumber,
          .row = StudentRow(recordNumber),
          .read = read,
          .write = write,
          .join = join};
}

class CustomData : public StudentFrame {
 public:
  explicit CustomData(const CustomFieldSet& set)
      : StudentFrame({.id = 355, .sizeSlot = 31, .gradeMenu = gradesWithAdults, .readOnly = readOnly}), set_(set) {
    Dlg_MapKey(Key::Down, openValue, find);
    Dlg_MapKey(Key::Return, openValue);  // Return while typing does not close the window
  }

 private:
  std::vector<EditColumn<int>> columns() {
    return {Cell_Shown<int>({"Field Name", 40, Align::Right, [this](int n) { return set_.field(n).ColumnName.str(); }}),
            Cell_Text<int>({"Data Value", 0, Align::Left, [this](int n) { return textOf(n); }}, 30,
                           [this](int n, std::string typed) {
                             std::string refused = refusal(set_.field(n), typed);
                             if (refused.empty()) values_->now[static_cast<std::size_t>(n)] = typed;
                             return refused;
                           })
                .upTo([this](int n) { return set_.field(n).Length; })};
  }

  std::string textOf(int entry) const {  // cut to the field's current length
    return values_->now[static_cast<std::size_t>(entry)].substr(0, static_cast<std::size_t>(set_.field(entry).Length));
  }

  bool accept(ItemId hit) override {
    const int row = list_.selected;
    if (DlgItem_WithFocus() == editor && begun_ < 0) begun_ = row;
    if (!list_.Accept(hit)) {
      DlgItem_SetText(editor, textOf(list_.selected));
      DlgItem_SelectText(editor);
      return false;
    }
    if (!list_.changed || take()) return true;
    showValues();
    list_.Open({row, valueColumn});
    return false;
  }

  Then handle(ItemId hit) override {
    switch (hit) {
      case valueList:  // also a click on the name
        if (Dlg_Event().what != DlgEvent::KeyPress && DlgItem_WithFocus() != editor)
          list_.Open({list_.selected, valueColumn});
        break;
      case openValue: list_.Open({std::max(list_.selected, 0), valueColumn}); break;
      case print: PrintJob_Preview([&] { printValues(); }); break;
      case general:
        if (!leave()) break;
        if (Dlg_Depth() == 1) Main_Post(editStudentData);  // otherwise it is open behind this one
        return Then::Close;
    }
    return Then::Stay;
  }

  bool take() {
    if (MayChange(Right::StudentGeneralData)) return values_->take();
    WarningBox(noRight);
    return false;
  }

  bool show() override {
    values_.emplace(kindOf(set_, recordNumber()));
    if (!values_->open()) return false;
    values_->showAccess(readOnly);
    showValues();
    const int begun = std::exchange(begun_, -1);
    if (begun >= 0 && DlgItem_WithFocus() != valueList) List_SelectCell(list_, {begun, valueColumn});
    return true;
  }

  void showValues() {
    std::vector<int> entries(values_->now.size());
    std::iota(entries.begin(), entries.end(), 0);
    list_.Show(std::move(entries));
    list_.changed = values_->changed();
  }

  bool changed() const override { return list_.changed; }
  bool save() override {
    const bool isStored = values_->save();
    showValues();
    return isStored;
  }

  void printValues() const {
    const int w = PrintJob.charWidth;
    const ReportLine who{{Fmt("Student #: %d", student().StudentID)},
                         {"Name: " + FormatStudentName_LastFirst(student()), 30},
                         {"Grade: " + GradeCodeText(student().Grade), 85}};
    ReportPage_SetTitles("Student Custom Data", {who, ReportRule::Black, " "});
    int names = 30 * w;
    for (const int entry : list_.rows) names = std::max(names, Text_PixelWidth(set_.field(entry).ColumnName));
    for (const int entry : list_.rows) {
      ReportPage_Need(1);
      ReportText_At(PrintJob.textLeft + names, Align::Right, set_.field(entry).ColumnName);
      ReportText_At(PrintJob.textLeft + names + 2 * w, Align::Left, textOf(entry));
      PrintJob.lineY += PrintJob.lineHeight * 3 / 2;
    }
  }

  static constexpr ItemId editor = CellEditorOf(valueList);
  const CustomFieldSet& set_;
  std::optional<Draft<Texts>> values_;
  EditList<int> list_{valueList, columns()};
  int begun_ = -1;  // the row where the user began with this student. After Find, the next one begins there, too
};
}  // namespace

void EditStudentCustomDataCommand() {
  if (!MayRead(Right::StudentGeneralData)) return WarningBox(noRight);
  const auto set = CustomFieldSet::load(false);
  if (!set) return;
  if (set->inUse() == 0)
    return WarningBox(
        "No custom fields in use for the current school year.  Use File-Define_Custom_Fields to establish the custom "
        "field you will be using.");
  CustomData(*set).run();
  if (StudentGradeChoice == AdultGrade) StudentGradeChoice = AllGrades;
}
