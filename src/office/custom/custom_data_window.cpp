#include "office/custom/custom_data_window.h"

#include <algorithm>
#include <cctype>
#include <optional>
#include <utility>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"
#include "platform/main_window.h"
#include "reports/table_report.h"
#include "session/preferences.h"
#include "session/record_access.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"
#include "sql/save_lock.h"
#include "students/records/contacts.h"
#include "students/records/custom_fields.h"
#include "students/records/student_records.h"
#include "students/student_values.h"
#include "students/windows/navigator.h"

namespace {
constexpr ItemId valueList = 2601, save = 1063, print = 1062, general = 1064, find = 1101, scroll = 2800, grade = 2701,
                 readOnly = 2702, nameLabel = 2501, gradeLabel = 2502, birthLabel = 2503, numberLabel = 2504,
                 openValue = 97, othersHaveChangedThem = 563;  // the last two are hits of no item
constexpr int form = 355, sizeSlot = 31, gradesWithAdults = 7801, editStudentData = 310;
constexpr int valueColumn = 1;
constexpr std::int16_t numeric = 2, date = 3;
constexpr const char* noRight = "You do not have read/write access to Student General Data.";

struct Value {
  CustomFieldDescription field;
  std::string text, stored = text;  // no longer than the field is now
  bool edited = false;              // only then it is written
};

std::string refusal(const CustomFieldDescription& field, std::string& typed) {
  if (field.DataType == numeric && std::ranges::any_of(typed, [](unsigned char c) { return std::isalpha(c); }))
    return Fmt("Invalid number in %s field.  Alphabetic characters are not allowed.", field.ColumnName.c_str());
  if (field.DataType != date) return "";
  Seconds1904 ignored;
  const Typed result = Date_FromField(typed, {.year = CurrentSchoolYear}, ignored);
  if (result == Typed::NotStorable) return DateNotStorableText;
  if (result > Typed::Valid)
    return Fmt("Invalid date in %s field.  Format must be mm/dd/yy or mm/dd/yyyy.", field.ColumnName.c_str());
  return "";
}

std::vector<EditColumn<Value>> columns() {
  return {Cell_Shown<Value>({"Field Name", 40, Align::Right, [](auto& v) { return v.field.ColumnName.str(); }}),
          Cell_Text<Value>({"Data Value", 0, Align::Left, [](auto& v) { return v.text; }}, 30,
                           [](auto& v, std::string typed) {
                             std::string refused = refusal(v.field, typed);
                             if (refused.empty()) {
                               v.text = typed;
                               v.edited = true;
                             }
                             return refused;
                           })
              .upTo([](auto& v) { return v.field.Length; })};
}

void PrintStudentCustomData(const StudentSummaryRecord& student, const std::vector<Value>& values) {
  const int w = PrintJob.charWidth;
  const ReportLine who{{Fmt("Student #: %d", student.StudentID)},
                       {"Name: " + FormatStudentName_LastFirst(student), 30},
                       {"Grade: " + GradeCodeText(student.Grade), 85}};
  ReportPage_SetTitles("Student Custom Data", {who, ReportRule::Black, " "});
  int names = 30 * w;
  for (const Value& value : values) names = std::max(names, Text_PixelWidth(value.field.ColumnName));
  for (const Value& value : values) {
    ReportPage_Need(1);
    ReportText_At(PrintJob.textLeft + names, Align::Right, value.field.ColumnName);
    ReportText_At(PrintJob.textLeft + names + 2 * w, Align::Left, value.text);
    PrintJob.lineY += PrintJob.lineHeight * 3 / 2;
  }
}

class CustomData {
 public:
  explicit CustomData(const CustomFieldSet& set)
      : set_(set),
        students_({.leave = [this] { return leave(); },
                   .preview = [this](int recordNumber) { showHead(recordNumber); },
                   .show = [this](int recordNumber) { return show(recordNumber); }},
                  grade, gradesWithAdults, find, scroll) {
    Dlg_MapKey(Key::Down, openValue, find);
    Dlg_MapKey(Key::Return, openValue);  // a typist's Return does not close the window
  }

  void run() {
    if (!students_.Start()) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    DlgItem_SelectText(find);
    for (bool open = true; open;) {
      DlgItem_Enable(save, list_.changed);
      open = accept(Dlg_Modal([this] { return idle(); }));
    }
  }

 private:
  ItemId idle() { return mark_.pause() ? othersHaveChangedThem : 0; }

  bool accept(ItemId hit) {  // false: the window closes
    const bool inCell = DlgItem_WithFocus() == editor;
    const int row = list_.selected;
    if (!acceptCell(hit)) return true;
    if (inCell && begun_ < 0) begun_ = row;
    if (hit == editor && list_.changed && !MayChange(Right::StudentGeneralData)) {
      WarningBox(noRight);
      return showAgain();
    }
    if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing) {
      // Whoever fills one field for many students steps on without leaving it.
      if (did == Navigator::Moved && inCell) list_.Open({row, valueColumn});
      return did != Navigator::Close;
    }
    switch (hit) {
      case valueList:  // also a click on the name
        if (Dlg_Event().what != DlgEvent::KeyPress && DlgItem_WithFocus() != editor)
          list_.Open({list_.selected, valueColumn});
        return true;
      case openValue: list_.Open({std::max(list_.selected, 0), valueColumn}); return true;
      case save: return !store() || showAgain();
      case othersHaveChangedThem: return mark_.follow([this] { return show(recordNumber_); });
      case print: PrintJob_Preview([&] { PrintStudentCustomData(student(), list_.rows); }); return true;
      case OK: return !leave();
      case general:
        if (!leave()) return true;
        if (Dlg_Depth() == 1) Main_Post(editStudentData);  // else it lies behind this window
        return false;
    }
    return true;
  }

  bool acceptCell(ItemId hit) {  // false: refused, and the cell is open with its former value
    if (list_.Accept(hit)) return true;
    DlgItem_SetText(editor, list_.rows[static_cast<std::size_t>(list_.selected)].text);
    DlgItem_SelectText(editor);
    return false;
  }

  const StudentSummaryRecord& student() const { return MemoryList[static_cast<std::size_t>(recordNumber_)]; }

  void showHead(int recordNumber) {
    recordNumber_ = recordNumber;
    const StudentSummaryRecord& s = student();
    DlgItem_SetTextNoFocus(numberLabel, std::to_string(s.StudentID));
    DlgItem_SetTextNoFocus(nameLabel, FormatStudentName_LastFirstM(s));
    DlgItem_SetTextNoFocus(gradeLabel, GradeCodeText(s.Grade));
    DlgItem_SetTextNoFocus(birthLabel, BirthDateAndAgeText(s));
  }

  bool show(int recordNumber) {
    showHead(recordNumber);
    list_.Show(readValues());
    List_SelectCell(list_, {begun_ < 0 ? list_.selected : begun_, valueColumn});
    begun_ = -1;
    list_.changed = false;
    if (MayChange(Right::StudentGeneralData))
      mark_.showFree([this] { return isBeingEdited() || areAsStored(readValues()); });
    else
      mark_.show(false, names::Students, recordNumber_);
    return true;
  }

  bool isBeingEdited() const { return list_.changed || DlgItem_WithFocus() == editor; }  // its cursor stays

  bool areAsStored(const std::vector<Value>& latest) const {
    return latest.empty() || std::ranges::equal(latest, list_.rows, {}, &Value::text, &Value::text);
  }

  std::vector<Value> readValues() const {
    std::vector<std::string> texts;
    std::vector<Value> values;
    if (ReadStudentCustomValues(set_, student().StuRefNum, texts))
      for (int entry = 0; const std::string& text : texts) {
        const CustomFieldDescription& field = set_.field(entry++);
        values.push_back({field, text.substr(0, static_cast<std::size_t>(field.Length))});
      }
    return values;
  }

  bool showAgain() {
    if (!show(recordNumber_)) return false;
    DlgItem_SelectText(find);
    return true;
  }

  // The values as they are stored now, and locked. None: nothing can be saved, and the user knows.
  std::optional<std::vector<std::string>> hold() const {
    StudentContactRef ref;  // its lock keeps others from these values too
    const Access access = ReadOrCreateStudentContactRef(student().StuRefNum, true, ref);
    if (access == Access::ReadOnly)
      WarningBox(HeldText({names::Students, recordNumber_, "this student"}) +
                 ".  Your changes have not been saved.  Try again later.");
    if (access != Access::Locked) return {};
    std::vector<std::string> texts;
    for (const Value& value : readValues()) texts.push_back(value.text);
    return texts.empty() ? std::nullopt : std::optional(texts);
  }

  // He is locked only while he is saved. What others have changed since he was shown is joined with what was typed.
  bool store() {  // false: nothing was written, and all that was typed stays
    using Texts = std::vector<std::string>;
    const auto join = [&](Texts texts, Overlap& both) {
      for (std::size_t n = 0; n < texts.size(); ++n)
        if (const Value& typed = list_.rows[n]; typed.edited)
          texts[n] = JoinValue(texts[n], typed.stored, typed.text, both);
      return texts;
    };
    const auto write = [&](SqlErrorList& e, const Texts& joined, const Texts& latest) {
      std::vector<std::optional<std::string>> edited;
      for (std::size_t n = 0; n < joined.size(); ++n)
        edited.push_back(joined[n] == latest[n] ? std::nullopt : std::optional(joined[n]));
      const Rc rc = RefuseGoneStudent(e, student().StuRefNum);
      if (!SqlSucceeded(rc) || WriteStudentCustomValues(set_, student().StuRefNum, edited)) return rc;
      AddProgramErrorToErrorList(e, SqlDeclined);  // the user has been told
      return Rc{-1};
    };
    const bool isStored = SaveJoined(
                              {}, [this] { return hold(); }, join, write, "this student's data", "")
                              .has_value();
    if (isStored) list_.changed = false;
    return isStored;
  }

  bool leave() {  // false: the student stays
    if (!acceptCell(scroll)) return false;
    const std::string name = FormatStudentName_LastFirst(student());
    if (AskSaveChanges(list_.changed, [this] { return store(); }, {.whose = name}) == Leaving::Stay) return false;
    list_.changed = false;
    return true;
  }

  static constexpr ItemId editor = CellEditorOf(valueList);
  DlgScope dialog_{form};
  const NoLockWait whetherOthersHoldThem_;
  RecordAccess mark_{{readOnly, Right::StudentGeneralData, "this student", "student data"}};
  const CustomFieldSet& set_;
  EditList<Value> list_{valueList, columns()};
  StudentNavigator students_;
  int recordNumber_ = 0;
  int begun_ = -1;  // the row in which the user has begun to fill in this student, and begins with the next one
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
