#include "students/custom_data_window.h"

#include <algorithm>
#include <cctype>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"
#include "platform/main_window.h"
#include "platform/print.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/contacts.h"
#include "students/custom_fields.h"
#include "students/navigator.h"
#include "students/student_values.h"

namespace {
constexpr ItemId valueList = 2601, save = 1063, print = 1062, general = 1064, find = 1101, scroll = 2800, grade = 2701,
                 readOnly = 2702;
constexpr int editStudentData = 310;
constexpr std::int16_t numeric = 2, date = 3;

struct Value {
  CustomFieldDescription field;
  std::string text;
};

std::string refusal(const CustomFieldDescription& field, std::string& typed) {
  if (field.DataType == numeric && std::ranges::any_of(typed, [](unsigned char c) { return std::isalpha(c); }))
    return Fmt("Invalid number in %s field.  Alphabetic characters are not allowed.", field.ColumnName.c_str());
  Seconds1904 ignored;
  if (field.DataType == date &&
      Date_FromField(typed, {.year = CurrentSchoolYear, .rollOver = true}, ignored) > Typed::Valid)
    return Fmt("Invalid date in %s field.  Format must be mm/dd/yy or mm/dd/yyyy.", field.ColumnName.c_str());
  return "";
}

std::vector<EditColumn<Value>> columns() {
  return {Cell_Shown<Value>({"Field Name", 32, Align::Right, [](auto& v) { return v.field.ColumnName.str(); }}),
          Cell_Text<Value>({"Data Value", 0, Align::Left, [](auto& v) { return v.text; }}, 30,
                           [](auto& v, std::string typed) {
                             std::string refused = refusal(v.field, typed);
                             if (refused.empty()) v.text = typed;
                             return refused;
                           })
              .upTo([](auto& v) { return v.field.Length; })};
}

void printPage(const StudentSummaryRecord& student, const std::vector<Value>& values) {
  const int w = PrintJob.charWidth;
  ReportPage_SetHeader([&] {
    ReportText_At(PrintJob.textLeft, Align::Left, ReportHeaderLine());
    PrintJob.lineY += 2 * PrintJob.lineHeight;
    ReportText_At(PrintJob.textLeft, Align::Left, "Student Custom Data");
    PrintJob.lineY += 2 * PrintJob.lineHeight;
    ReportText_At(PrintJob.textLeft, Align::Left, Fmt("Student #: %d", student.StudentID));
    ReportText_At(PrintJob.textLeft + 30 * w, Align::Left, "Name: " + FormatStudentName_LastFirst(student));
    ReportText_At(PrintJob.pageWidth - 20 * w, Align::Left, "Grade: " + GradeCodeText(student.Grade));
    PrintJob.lineY += PrintJob.lineHeight;
    ReportLine_Rule();
    PrintJob.lineY += PrintJob.lineHeight;
  });
  for (const Value& value : values) {
    ReportPage_Need(1);
    ReportText_At(PrintJob.textLeft + 30 * w, Align::Right, value.field.ColumnName);
    ReportText_At(PrintJob.textLeft + 32 * w, Align::Left, value.text);
    PrintJob.lineY += PrintJob.lineHeight * 3 / 2;
  }
}

class CustomData {
 public:
  explicit CustomData(const CustomFieldSet& set)
      : dialog_(355),
        set_(set),
        list_(valueList, columns()),
        students_({.leave = [this] { return leave(11); },
                   .preview = [this](int recordNumber) { showHead(recordNumber); },
                   .show = [this](int recordNumber) { return show(recordNumber); }},
                  grade, 7801, find, scroll) {}

  void run() {
    if (students_.Go(EditStudentPosition) == Navigator::Close) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[31]);
    Win_Show(dialog_);
    DlgItem_SelectText(find);
    for (bool open = true; open;) {
      DlgItem_Enable(save, list_.changed);
      open = accept(Dlg_Modal([this] { return students_.Idle(); }));
    }
    UnlockStudentContactRef(access_);
  }

 private:
  bool accept(ItemId hit) {  // false: the window closes
    const ItemId focus = DlgItem_WithFocus();
    const int row = list_.selected;
    if (!list_.Accept(hit)) return true;
    if (list_.changed && access_ != Access::Locked) return refuseTyping();
    if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing) {
      // Whoever fills one field for many students steps on without leaving it.
      if (did == Navigator::Moved && focus == CellEditorOf(valueList)) list_.Open({row, 1});
      return did != Navigator::Close;
    }
    switch (hit) {
      case save: return !store() || show(recordNumber_);
      case print: PrintJob_Preview([&] { printPage(student(), list_.rows); }); return true;
      case OK: return !leave(9);
      case general:
        if (!leave(9)) return true;
        Main_Post(editStudentData);
        return false;
    }
    return true;
  }

  const StudentSummaryRecord& student() const { return MemoryList[static_cast<std::size_t>(recordNumber_)]; }

  void showHead(int recordNumber) {
    recordNumber_ = recordNumber;
    const StudentSummaryRecord& s = student();
    DlgItem_SetTextNoFocus(2504, std::to_string(s.StudentID));
    DlgItem_SetTextNoFocus(2501, FormatStudentName_LastFirst(s));
    DlgItem_SetTextNoFocus(2502, GradeCodeText(s.Grade));
    DlgItem_SetTextNoFocus(
        2503, Fmt("%s (%d)", BirthDateText(s).c_str(), Date_AgeInYears(s.BirthMonth, s.BirthDate, s.BirthYear)));
  }

  bool show(int recordNumber) {
    showHead(recordNumber);
    StudentContactRef ref;  // its lock keeps others from these values too
    access_ = ReadOrCreateStudentContactRef(student().StuRefNum, MayChange(Right::StudentGeneralData), ref);
    std::vector<std::string> texts;
    if (access_ == Access::Failed || !ReadStudentCustomValues(set_, student().StuRefNum, texts)) return false;
    std::vector<Value> values;
    for (std::size_t n = 0; n < texts.size(); ++n) {
      const CustomFieldDescription& field = set_.field(static_cast<int>(n));
      values.push_back({field, texts[n].substr(0, static_cast<std::size_t>(field.Length))});
    }
    list_.Show(std::move(values));
    list_.changed = false;
    DlgItem_Show(readOnly, access_ != Access::Locked);
    return true;
  }

  bool refuseTyping() {
    WarningBox(MayChange(Right::StudentGeneralData)
                   ? "This student is locked.  Someone else may be editing this student's data at this time."
                   : "You do not have read/write access to Student General Data.");
    return show(recordNumber_);
  }

  // Also ends the lock. False: nothing was written, and all that was typed stays.
  bool store() {
    std::vector<std::string> texts;
    for (const Value& value : list_.rows) texts.push_back(value.text);
    if (!WriteStudentCustomValues(set_, student().StuRefNum, texts)) return false;
    list_.changed = false;
    return unlock();
  }

  bool unlock() { return UnlockStudentContactRef(std::exchange(access_, Access::ReadOnly)); }

  bool leave(int question) {  // false: the student stays
    if (!list_.Accept(scroll)) return false;
    const ItemId answer = list_.changed ? Alert_Question(question) : no;
    if (answer == Cancel) return false;
    if (answer == OK) return store();
    list_.changed = false;
    return unlock();
  }

  static constexpr ItemId no = 3;
  DlgScope dialog_;
  const CustomFieldSet& set_;
  EditList<Value> list_;
  StudentNavigator students_;
  int recordNumber_ = 0;
  Access access_ = Access::ReadOnly;
};
}  // namespace

void EditStudentCustomDataCommand() {
  const auto set = CustomFieldSet::load(false);
  if (!set) return;
  if (set->inUse() == 0)
    return WarningBox(
        "No custom fields in use for the current school year.  Use File-Define_Custom_Fields to establish the custom "
        "field you will be using.");
  CustomData(*set).run();
}
