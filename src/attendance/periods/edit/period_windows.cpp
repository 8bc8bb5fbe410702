#include "attendance/periods/edit/period_windows.h"

#include <algorithm>

#include "attendance/calendar/day_columns.h"
#include "attendance/day_fields.h"
#include "attendance/periods/edit/period_window.h"
#include "attendance/reasons_cutoffs.h"
#include "platform/alerts.h"
#include "platform/list_codes.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/student_picker.h"

namespace periods {
namespace {
constexpr ItemId subject = 2510;

std::optional<std::vector<StudentDay>> studentsOfDay(int day) {
  PeriodDay marks;
  if (marks.read(day, false) == Access::Failed) return {};
  std::vector<StudentDay> students;
  for (const auto& [student, row] : marks.rows())
    if (const int recordNumber = MemList_FindStudent(student)) students.push_back({recordNumber, day});
  return students;
}

std::optional<std::vector<StudentDay>> daysOfStudent(int recordNumber) {
  SqlErrorList e;
  std::vector<std::int16_t> numbers;
  if (!SqlSucceeded(SqlFetchMarkedDays_PeriodAttendance(e, numbers, StuRefNumOf(recordNumber)))) {
    WarningBox("Error reading period attendance.");
    return {};
  }
  std::vector<StudentDay> days;
  for (const int day : numbers) days.push_back({recordNumber, day});
  return days;
}

void EditPeriodAttendanceByPeriod(int day, const SchoolCalendar& calendar) {
  if (!MayChange(Right::PeriodAttendance)) WarningBox("You do not have enough privileges to edit Period Attendance.");
  const DlgScope dialog(231);
  DlgItem_SetTextNoFocus(subject, Fmt("%d  %s", day, calendar.text(day, static_cast<int>(Weekday::Whole)).c_str()));
  CellList students = StudentPicker_Fill(offeredList, find, {.doubleClick = add});
  List_SelectRow(students, 0);
  List_LeadOn(students);
  const auto offered = [&]() -> std::optional<StudentDay> {
    if (const int recordNumber = StudentPicker_Selected(students)) return StudentDay{recordNumber, day};
    return {};
  };
  RunPeriodWindow(dialog,
                  {.active = [=] { return studentsOfDay(day); },
                   .text = [](StudentDay row) { return FormatStudentName_LastFirstM(MemoryList[row.recordNumber]); },
                   .offered = offered,
                   .typeAhead = [&](ItemId hit) { return StudentPicker_TypeAhead(students, find, hit); },
                   .nonmember = "Student is nonmember for this day. Cannot edit student.",
                   .none = "Nobody missed a period.",
                   .followOthers = [&] { StudentPicker_FollowOthers(students); }},
                  calendar);
}

void EditPeriodAttendanceByStudent(int recordNumber, const SchoolCalendar& calendar) {
  if (!MayChange(Right::PeriodAttendance)) Alert_ReadOnlyRights();
  const DlgScope dialog(232);
  DlgItem_SetTextNoFocus(subject, FormatStudentName_LastFirstM(MemoryList[recordNumber]));
  std::vector<ListColumn<int>> columns = attendance::dayColumns("Day", calendar, attendance::Undated::Blank);
  columns.back().align = Align::Left;
  RowList<int> days(offeredList, std::move(columns), {.doubleClick = add});
  days.Show(attendance::allDayIndexes());
  List_SelectRow(days, 0);
  List_LeadOn(days);
  NumberPicker_Keys(find, offeredList);
  const auto offered = [&]() -> std::optional<StudentDay> {
    if (const int* index = days.Selected()) return StudentDay{recordNumber, *index + 1};
    return {};
  };
  const auto text = [&](StudentDay row) {
    return Fmt("%3d  %-12s", row.day, calendar.text(row.day, static_cast<int>(Weekday::Short)).c_str());
  };
  RunPeriodWindow(dialog,
                  {.active = [=] { return daysOfStudent(recordNumber); },
                   .text = text,
                   .offered = offered,
                   .typeAhead = [&](ItemId hit) { return NumberPicker_TypeAhead(days, find, hit); },
                   .nonmember = "Student is a nonmember for the requested day. Cannot edit student.",
                   .none = "No period was missed."},
                  calendar);
}

struct DayOrStudent {
  enum Mode { Student = 1, Day } mode = Student;
  int row = 0, recordNumber = 0, day = 1;
  bool operator==(const DayOrStudent&) const = default;
};

bool ChooseDayOrStudentDialog(DayOrStudent& choice, const SchoolCalendar& calendar) {
  enum : ItemId { dayField = 1102, modes = 2401, date = 2501, studentLabel, dayLabel, studentList = 2601 };
  const DlgScope dialog(166);
  CellList students = StudentPicker_Fill(studentList, find, {.doubleClick = OK});
  List_SetNone(students, "There are no students.");
  List_SelectRow(students, std::min(choice.row, List_CountRows(students) - 1));
  choice.day = calendar.today();
  Fields<DayOrStudent> fields({Field_Radio(modes, 2, &DayOrStudent::mode),
                               Field_Day(dayField, date, &DayOrStudent::day, calendar, choice.day)});
  const auto showMode = [&](ItemId chosenIn) {
    const bool byDay = choice.mode == DayOrStudent::Day;
    fields.Show(choice);
    for (const ItemId item : {ItemId{studentLabel}, ItemId{find}}) DlgItem_Show(item, !byDay);
    for (const ItemId item : {dayLabel, dayField, date}) DlgItem_Show(item, byDay);
    if (chosenIn != studentList) DlgItem_SelectText(byDay ? ItemId{dayField} : ItemId{find});  // typing may continue
  };
  showMode(modes);
  Win_Show(dialog);
  for (;;) {
    const DayOrStudent::Mode before = choice.mode;
    DlgItem_Enable(OK, choice.mode == DayOrStudent::Day || StudentPicker_Selected(students));
    const ItemId hit = Dlg_Modal([&] { return calendar.isOfToday() ? 0 : Cancel; });
    if (hit == Cancel) return false;
    // A student's number typed as a day must not keep the user from going to the students.
    if (hit == modes || hit == studentList) DlgItem_SetTextNoFocus(dayField, std::to_string(choice.day));
    if (!fields.Accept(hit, choice)) continue;
    StudentPicker_TypeAhead(students, find, hit);
    if (hit == studentList) {
      choice.mode = DayOrStudent::Student;
      DlgItem_SetTextNoFocus(find, "");
    }
    choice.row = std::max(0, List_FirstSelected(students));
    choice.recordNumber = StudentPicker_Selected(students);
    if (choice.mode != before || hit == modes || hit == modes + 1) showMode(hit);
    if (hit == OK && (choice.recordNumber || choice.mode == DayOrStudent::Day)) return true;
  }
}
}  // namespace
}  // namespace periods

void EditPeriodAttendanceCommand() {
  using namespace periods;
  static DayOrStudent choice;
  const std::optional<SchoolCalendar> calendar = ReadReasonsAndCutoffs() ? SchoolCalendar::load() : std::nullopt;
  while (calendar && ChooseDayOrStudentDialog(choice, *calendar))
    if (choice.mode == DayOrStudent::Day)
      EditPeriodAttendanceByPeriod(choice.day, *calendar);
    else
      EditPeriodAttendanceByStudent(choice.recordNumber, *calendar);
}
