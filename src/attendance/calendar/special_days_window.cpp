#include "attendance/calendar/special_days_window.h"

#include "attendance/calendar/day_columns.h"
#include "attendance/kept_dates.h"
#include "attendance/special_days.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/draft.h"
#include "session/student_index.h"

namespace {
using namespace attendance;

constexpr int codeCount = NoSchool + 1;

std::optional<int> GradeGroupDialog() {  // the group's column
  constexpr ItemId firstGroup = 1061;
  const DlgScope dialog(150);
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != Cancel;)
    if (hit >= firstGroup && hit < firstGroup + std::ssize(GradeLevels)) return hit - firstGroup;
  return {};
}

class SpecialDaysEditor {
 public:
  SpecialDaysEditor(Draft<SpecialDaysGrid>& grid, const SchoolCalendar& calendar, int column, int& day)
      : grid_(grid), calendar_(calendar), column_(column), day_(day), days_(dayList, columns(calendar)) {
    DlgItem_SetTextNoFocus(group, Fmt("Grade %s", GradeLevels[column].text));
    days_.Show(allDayIndexes());
    grid.showAccess(readOnlyMark);
    Dlg_MapKey(Key::Return, returned, dayList);  // after a day's number; the day stays selected
  }

  void run() {
    Win_Show(dialog_);
    showDay();
    DlgItem_SelectText(dayList);
    do DlgItem_Enable(save, grid_.changed());
    while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  enum : ItemId { fill = 1061, save, firstCode = 2401, group = 2501, dayList = 2601, readOnlyMark = 2702 };
  enum : ItemId { returned = 561 };  // the hit of a key

  int codeOf(int day) const {
    const int code = grid_.now[day][column_];
    return code < codeCount ? code : SchoolAllDay;
  }

  std::vector<ListColumn<int>> columns(const SchoolCalendar& calendar) const {
    static constexpr const char* texts[codeCount] = {"", "No A.M.", "No P.M.", "No School"};
    std::vector<ListColumn<int>> columns = dayColumns("Day #", calendar, Undated::AsInReports);
    columns.push_back({"Code", 0, Align::Left, [this](int day) { return texts[codeOf(day)]; }});
    return columns;
  }

  Then accept(ItemId hit) {
    if (hit == OK)
      return AskSaveChanges(grid_.changed(), [this] { return store(); }) == Leaving::Stay ? Then::Stay : Then::Close;
    if (hit == save && store()) DlgItem_SelectText(dayList);
    if (hit == dayList) {
      if (days_.Selected()) day_ = *days_.Selected();
      showDay();
    }
    if (hit == fill) {
      if (Alert_Question(Alert::FillAttendance) != Answer::Yes) return Then::Stay;
      for (int day = 0, code = codeOf(0); day < SchoolDayCount; ++day) set(day, code);
      edited();
    }
    if (hit >= firstCode && hit < firstCode + codeCount) {
      set(day_, hit - firstCode);
      edited();
      DlgItem_SelectText(dayList);  // otherwise an arrow key meant for the next day would change this day's code
    }
    return Then::Stay;
  }

  void set(int day, int code) { grid_.now[day][column_] = static_cast<std::uint8_t>(code); }

  void showDay() {
    List_SelectRow(days_, day_);
    Radio_Check(firstCode, codeOf(day_) + 1);
  }

  void edited() {
    grid_.take();
    showAll();
  }

  void showAll() {
    showDay();
    DlgItem_Redraw(dayList);
  }

  bool store() {
    std::vector<int> days;
    for (int day = 0; day < SchoolDayCount; ++day)
      if (grid_.now[day] != CurrentAdminInfo->SpecialDaysGrid[day]) days.push_back(day + 1);
    const bool saved = KeepsDates(calendar_, days) && grid_.save();
    showAll();
    return saved;
  }

  Draft<SpecialDaysGrid>& grid_;
  const SchoolCalendar& calendar_;
  const int column_;
  int& day_;  // the selected one, from 0
  DlgScope dialog_{151};
  RowList<int> days_;
};
}  // namespace

void SpecialDaysWindow() {
  const auto read = [](bool) -> std::optional<SpecialDaysGrid> {
    if (!LoadSpecialAttAllGrades()) return {};
    return CurrentAdminInfo->SpecialDaysGrid;
  };
  Draft<SpecialDaysGrid> grid({.what = "the special days",
                               .right = Right::Attendance,
                               .tables = {&names::SysInfo_SpecialAtt_KA},  // the first of those that are saved together
                               .read = read,
                               .write = [](auto& edited, auto&) { return WriteSpecialAtt(edited); }});
  if (!grid.openToChange()) return;
  int day = 0;
  while (const std::optional<int> column = GradeGroupDialog()) {
    const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
    if (!calendar) return;
    SpecialDaysEditor(grid, *calendar, *column, day).run();
    grid.revert();  // drops what the user did not want to save
  }
}
