#include "attendance/calendar/special_days_window.h"

#include "attendance/calendar/day_columns.h"
#include "attendance/special_days.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/record_holder.h"
#include "session/student_index.h"

namespace {
using namespace attendance;

using GroupDays = std::array<std::uint8_t, SchoolDayCount>;  // a column of the grid
constexpr int codeCount = NoSchool + 1;

// The building's special days, locked for as long as the command lasts if they may be changed.
class HeldSpecialDays {
 public:
  ~HeldSpecialDays() { ReleaseRows(); }

  bool hold() {  // false: they could not be read
    editable_ = MayChange(Right::Attendance) && LockSpecialDays();
    return read_ = LoadSpecialAttAllGrades();
  }
  bool editable() const { return editable_ && read_; }

  static GroupDays of(int column) {
    GroupDays days;
    for (int day = 0; day < SchoolDayCount; ++day) days[day] = CurrentAdminInfo->SpecialDaysGrid[day][column];
    return days;
  }

  bool save(int column, const GroupDays& days) {  // false: nothing has changed, and the user knows
    if (!editable() || !RowsAsRead("the special days")) return false;
    const SpecialDaysGrid before = CurrentAdminInfo->SpecialDaysGrid;
    SpecialDaysGrid grid = before;
    for (int day = 0; day < SchoolDayCount; ++day) grid[day][column] = days[day];
    if (!WriteSpecialAtt(grid)) return false;
    if (CommitEditsAndGoOn()) return true;
    CurrentAdminInfo->SpecialDaysGrid = before;
    return false;
  }

 private:
  bool editable_ = false, read_ = false;
};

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
  SpecialDaysEditor(HeldSpecialDays& held, const SchoolCalendar& calendar, int column, int& day)
      : held_(held), column_(column), day_(day), codes_(held.of(column)), days_(dayList, columns(calendar)) {
    DlgItem_SetTextNoFocus(group, Fmt("Grade %s", GradeLevels[column].text));
    days_.Show(allDayIndexes());
  }

  void run() {
    Win_Show(dialog_);
    showDay();
    DlgItem_SelectText(dayList);
    do DlgItem_Enable(save, changed_);
    while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  enum : ItemId { fill = 1061, save, firstCode = 2401, group = 2501, dayList = 2601 };

  int codeOf(int day) const { return codes_[day] < codeCount ? codes_[day] : SchoolAllDay; }

  std::vector<ListColumn<int>> columns(const SchoolCalendar& calendar) const {
    static constexpr const char* texts[codeCount] = {"", "No A.M.", "No P.M.", "No School"};
    std::vector<ListColumn<int>> columns = dayColumns("Day #", calendar, Undated::AsInReports);
    columns.push_back({"Code", 0, Align::Left, [this](int day) { return texts[codeOf(day)]; }});
    return columns;
  }

  Then accept(ItemId hit) {
    if (hit == OK)
      return AskSaveChanges(changed_, [this] { return store(); }) == Leaving::Stay ? Then::Stay : Then::Close;
    if (hit == save && store()) DlgItem_SelectText(dayList);
    if (hit == dayList) {
      if (days_.Selected()) day_ = *days_.Selected();
      showDay();
    }
    if (hit == fill) {
      if (Alert_Question(Alert::FillAttendance) == Answer::Yes) codes_.fill(static_cast<std::uint8_t>(codeOf(0)));
      edited();
    }
    if (hit >= firstCode && hit < firstCode + codeCount) {
      codes_[day_] = static_cast<std::uint8_t>(hit - firstCode);
      edited();
      DlgItem_SelectText(dayList);  // or the arrow key that means the next day would change this day's code
    }
    return Then::Stay;
  }

  void showDay() {
    codes_[day_] = static_cast<std::uint8_t>(codeOf(day_));
    List_SelectRow(days_, day_);
    Radio_Check(firstCode, codes_[day_] + 1);
  }

  void edited() {
    showDay();
    DlgItem_Redraw(dayList);
    if (held_.editable())
      changed_ = true;
    else
      Alert_ReadOnlyWindow(Right::Attendance, names::SysInfo_SpecialAtt_KA, "the special days");
  }

  bool store() {
    changed_ = !held_.save(column_, codes_);
    return !changed_;
  }

  HeldSpecialDays& held_;
  const int column_;
  int& day_;  // the selected one, from 0
  GroupDays codes_;
  bool changed_ = false;
  DlgScope dialog_{151};
  RowList<int> days_;
};
}  // namespace

void SpecialDaysWindow() {
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  HeldSpecialDays held;
  if (!calendar || !held.hold()) return;
  int day = 0;
  while (const std::optional<int> column = GradeGroupDialog()) SpecialDaysEditor(held, *calendar, *column, day).run();
}
