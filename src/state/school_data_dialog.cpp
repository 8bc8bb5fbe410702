#include "state/school_data_dialog.h"

#include "attendance/end_of_year_day.h"
#include "session/school_data.h"
#include "session/session.h"
#include "session/student_index.h"

namespace {
constexpr ItemId saveButton = 1061, schoolName = 2501, schoolYear = 2503, district = 2504, endDate = 2505,
                 endDay = 2701, readOnlyMark = 2799;
constexpr int cellWidth = 6;

std::vector<SchoolDataColumn> behindGrade(std::vector<SchoolDataColumn> columns) {
  const auto gradeOf = [](const SchoolDataRow& row) { return std::string(GradeLevels.at(row.line).text); };
  columns.insert(columns.begin(), Cell_Shown<SchoolDataRow>({"Grade", cellWidth, Align::Right, gradeOf}));
  return columns;
}
}  // namespace

SchoolDataGrid::SchoolDataGrid(ItemId item, int firstLine, int lineCount, std::vector<SchoolDataColumn> columns)
    : EditList(item, behindGrade(std::move(columns))), firstLine_(firstLine), lineCount_(lineCount) {}

void SchoolDataGrid::Show(const SchoolDataRecord& data) {
  std::vector<SchoolDataRow> lines;
  for (int line = firstLine_; line < firstLine_ + lineCount_; ++line) lines.push_back({data.Lines.at(line), line});
  EditList::Show(std::move(lines));
  if (List_SelectedCell(*this).col < 1) List_SelectCell(*this, {0, 1});  // not the grades, which can't be edited
}

bool SchoolDataGrid::Accept(ItemId hit, SchoolDataRecord& data) {
  changed = false;
  if (!EditList::Accept(hit)) return false;
  if (changed)
    for (const SchoolDataRow& row : rows) data.Lines[row.line] = row;
  return true;
}

SchoolDataColumn SchoolData_Number(std::string title, std::int16_t SchoolDataLine::*member, int leadingZeros) {
  const auto text = [=](const SchoolDataRow& row) { return Fmt("%0*d", leadingZeros, row.*member); };
  const auto store = [=](SchoolDataRow& row, const std::string& typed) {
    const std::string digits = Str_Trim(typed);
    if (!digits.empty() && !Str_IsDigits(digits)) return "Enter a whole number from 0 to 999.";
    row.*member = static_cast<std::int16_t>(Num_FromText(digits));
    return "";
  };
  return Cell_Text<SchoolDataRow>({std::move(title), cellWidth, Align::Right, text}, 3, store);
}

SchoolDataColumn SchoolData_Letter(std::string title, char SchoolDataLine::*member, char last) {
  const auto text = [=](const SchoolDataRow& row) { return Str_Trim(std::string(1, row.*member ? row.*member : ' ')); };
  const auto store = [=](SchoolDataRow& row, const std::string& typed) -> std::string {
    const char letter = typed.empty() ? ' ' : Str_UpperCopy(typed)[0];
    if (letter != ' ' && (letter < 'A' || letter > last)) return Fmt("Enter a letter from A to %c, or nothing.", last);
    row.*member = letter;
    return "";
  };
  return Cell_Text<SchoolDataRow>({std::move(title), cellWidth, Align::Center, text}, 1, store);
}

namespace {
bool store(const SchoolDataRecord& data, const SchoolDataRecord&) {
  const SchoolDataRecord before = std::exchange(CurrentAdminInfo->SchoolData, data);
  if (SaveSysInfoSchoolData()) return true;
  CurrentAdminInfo->SchoolData = before;
  return false;
}

// Merges grade by grade, unless somebody moved the end of the year, which may have changed the days of all grades.
SchoolDataRecord join(const SchoolDataRecord& latest, const SchoolDataRecord& stored, const SchoolDataRecord& now,
                      Overlap& both) {
  if (latest.YearCapture != stored.YearCapture || now.YearCapture != stored.YearCapture)
    return JoinValue(latest, stored, now, both);
  return JoinParts(latest, stored, now, both, &SchoolDataRecord::Lines);
}
}  // namespace

SchoolDataDialog::SchoolDataDialog(int form, Right right)
    : dialog_(form),
      right_(right),
      edited_({.what = "the school data",
               .right = right,
               .tables = {&names::SysInfo_SchoolData},
               .read = [this](bool) { return read(); },
               .write = store,
               .join = join}) {}

std::optional<SchoolDataRecord> SchoolDataDialog::read() const {
  if (!ReadSysInfoSchoolData()) return {};
  SchoolDataRecord data = CurrentAdminInfo->SchoolData;
  if (data.YearCapture < EarliestEndOfYearDay) data.YearCapture = 0;
  Repair(data);
  return data;
}

void SchoolDataDialog::edit() {
  Fields<SchoolDataRecord> fields({Field_EndOfYearDay(endDay, endDate, *calendar_)});
  const auto showAll = [&] {
    fields.Replace(data_);
    Show();
    DlgItem_Enable(saveButton, false);
  };
  const auto save = [&] {
    if (!IsSound()) return false;
    const SchoolDataRecord typed = data_;
    const bool saved = edited_.save();
    if (saved || data_ != typed) showAll();
    return saved;
  };
  edited_.showAccess(readOnlyMark);
  showAll();
  Win_Show(dialog_);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    const bool isTyping = Dlg_Event().what == DlgEvent::Changed;
    if (!Accept(hit)) {
      fields.Show(data_);
      continue;
    }
    fields.Accept(hit, data_);
    const bool changed = edited_.changed();
    DlgItem_Enable(saveButton, changed || isTyping);
    if ((changed || isTyping) && !edited_.take()) {
      showAll();
    } else if (hit == saveButton && changed) {
      save();
    } else if (hit == OK && AskSaveChanges(changed, save) != Leaving::Stay) {
      return;
    }
  }
}

void SchoolDataDialog::Run() {
  if (!MayRead(right_)) return;
  calendar_ = SchoolCalendar::load();
  if (!calendar_) return;
  DlgItem_SetText(schoolName, Login_IsDistrictLevel() ? DistrictNameText : BuildingNameText);
  DlgItem_SetText(schoolYear, Fmt("%d-%d", CurrentSchoolYear, CurrentSchoolYear + 1));
  DlgItem_SetText(district, StateDistrictNumberText + " / " + DistrictTypeText);
  if (edited_.openToChange()) edit();
}
