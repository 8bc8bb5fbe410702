#include "scheduling/schedules/schedule_grid.h"

#include <algorithm>

#include "grades/chosen_period.h"
#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/list_start.h"
#include "platform/popups.h"
#include "platform/typed_number.h"
#include "scheduling/course_columns.h"
#include "scheduling/schedule_slots.h"
#include "scheduling/schedules/grades_at_stake.h"

namespace scheduling {
namespace {
constexpr int slotMenu = 20400;
constexpr int sectionColumn = 1, firstGradeColumn = 6;
constexpr std::size_t shownComment = 2;  // of a slot's four
constexpr const char* stored = "";

std::string numberOrBlank(int number) { return number == 0 ? "" : std::to_string(number); }

std::string gradeNames() {
  std::string names;
  for (const GradeValueRow& grade : CurrentAdminInfo->GradeValues) Str_AppendTo(names, ", ", Str_Trim(grade.Name));
  return names;
}

std::string lockText(const ScheduleSlot& slot) { return slot.course != 0 && slot.sectionLock != 0 ? "lkd" : ""; }

// The headings under which this building's courses have grades.
std::vector<GradeHeading> headingsInUse() {
  std::vector<ScheduleSlot> classes;
  for (std::int16_t course = 1; course < CourseCount; ++course)
    for (const int section : ListActiveSectionsSorted(course))
      classes.push_back({.course = course, .section = static_cast<std::uint8_t>(section)});
  std::vector<GradeHeading> headings;
  std::ranges::copy_if(GradeHeaderColumns, std::back_inserter(headings), [&](const GradeHeading& heading) {
    return std::ranges::any_of(classes, [&](const ScheduleSlot& slot) {
      return GradeUnder(heading, slot, Marks::Final) || GradeUnder(heading, slot, Marks::Midterm);
    });
  });
  return headings;
}

std::string sectionText(const ScheduleSlot& slot) {
  if (slot.course == 0) return "";
  const ScheduleLine line = ScheduleLineOf(slot);
  if (line.Term == Term::None) return "-";
  const auto& names = IsYearLongCourse(allCourses[slot.course]) ? TermShortNamesLower : TermShortNames;
  return Fmt("%s  %d", names[line.Term], line.Period);
}

bool mayChange(Right right) {
  if (!MayChange(right)) Alert_ReadOnlyRights();
  return MayChange(right);
}
}  // namespace

ScheduleGrid::ScheduleGrid(ItemId item, std::optional<ScheduleDraft>& schedule, Window window)
    : item_(item), schedule_(schedule), window_(std::move(window)), list_(item, Columns()) {
  const auto chosen = std::ranges::find(headings_, ChosenPeriod::remembered(true).term(), &GradeHeading::term);
  if (chosen != headings_.end()) typedUnder_ = static_cast<int>(chosen - headings_.begin());
}

GradeSet& ScheduleGrid::GradesOf(int slot) const {
  return marks_ == Marks::Final ? schedule_->now.slots[slot].first : schedule_->now.slots[slot].midterm;
}

// The columns

std::vector<ScheduleGrid::Column> ScheduleGrid::Columns() {
  std::vector<Column> columns = {
      Choice(Shown("Lock", 3, Align::Left, lockText), LockChoices, &ScheduleSlot::sectionLock,
             [](ScheduleSlot& slot, int lock) { slot.sectionLock = lock; }),
      Choice(
          Shown("Section", 7, Align::Left, sectionText),
          [this](const ScheduleSlot& slot) { return SectionChoices(slot, window_.tally()); }, &ScheduleSlot::section,
          ApplySectionChoice),
      CourseNumber(),
      Shown("Name", 0, Align::Left, [](const ScheduleSlot& slot) { return CourseNameOf(slot.course); }),
      Shown("Teacher", 12, Align::Left,
            [](const ScheduleSlot& slot) { return GetSectionTeacherName(slot.course, slot.section); }),
      Shown("Room", 8, Align::Left,
            [](const ScheduleSlot& slot) { return GetSectionRoomName(slot.course, slot.section); })};
  if (!MayRead(Right::Grades)) return columns;
  headings_ = headingsInUse();
  for (const GradeHeading& heading : headings_) columns.push_back(Grade(heading));
  columns.push_back(Comment());
  return columns;
}

ScheduleGrid::Column ScheduleGrid::Shown(std::string title, int chars, Align align, Text text) const {
  return {
      .column = {std::move(title), chars, align, [this, text](int slot) { return text(schedule_->now.slots[slot]); }},
      .open = [this](int slot) { return schedule_->now.slots[slot].course != 0; },
      .adorn = [this](int slot, CellLook& look) { look.endsGroup = std::ranges::count(groupEnds_, slot) > 0; }};
}

ScheduleGrid::Column ScheduleGrid::Choice(Column column,
                                          std::function<std::vector<SlotChoice>(const ScheduleSlot&)> choices,
                                          std::uint8_t ScheduleSlot::*member,
                                          std::function<void(ScheduleSlot&, int value)> apply) {
  column.kind = CellLook::Menu;
  column.menuId = slotMenu;
  column.offer = [=, this](int slot) {
    offered_ = choices(schedule_->now.slots[slot]);
    Popup_Menu(slotMenu).items.clear();
    for (const SlotChoice& choice : offered_) Popup_Menu(slotMenu).items.push_back(choice.text);
    const auto current = std::ranges::find(offered_, schedule_->now.slots[slot].*member, &SlotChoice::value);
    return current == offered_.end() ? 0 : static_cast<int>(current - offered_.begin()) + 1;
  };
  column.store = [=, this](int slot, const std::string& position) {
    if (!mayChange(Right::Schedules)) return stored;
    ScheduleSlot changed = schedule_->now.slots[slot];
    apply(changed, offered_[Num_FromText(position) - 1].value);
    ChangeSlot(schedule_->now.slots[slot], changed);
    return stored;
  };
  return column;
}

ScheduleGrid::Column ScheduleGrid::CourseNumber() {
  Column column = Shown("Course", 4, Align::Right, [](const ScheduleSlot& slot) { return numberOrBlank(slot.course); });
  column.open = {};
  column.longest = 3;
  column.store = [this](int slot, const std::string& typed) {
    const std::optional<int> course = Num_FromTyped(typed, {0, CourseCount - 1});
    if (!course) return CourseNumberExpected();
    if (*course && CourseNameOf(*course).empty()) return std::string("No course has this number.");
    ScheduleSlot changed = schedule_->now.slots[slot];
    SetSlotCourse(changed, *course);
    return std::string(ChangeSlot(schedule_->now.slots[slot], changed) ? stored : CellDeclined);
  };
  return column;
}

ScheduleGrid::Column ScheduleGrid::Grade(const GradeHeading& heading) {
  const auto gradeOf = [this, heading](int slot) { return GradeUnder(heading, schedule_->now.slots[slot], marks_); };
  Column column = Shown(heading.title, 3, Align::Center, {});
  column.column.text = [=, this](int slot) {
    const int grade = gradeOf(slot) ? gradeIn(GradesOf(slot), *gradeOf(slot)) : 0;
    return grade == 0 ? "" : Str_TrimTrailing(GradeValueOf(grade).Name);
  };
  column.open = [=](int slot) { return gradeOf(slot).has_value(); };
  column.longest = 2;
  column.store = [=, this](int slot, const std::string& typed) {
    const std::optional<int> grade = FindMarkCodeIndex(typed);
    if (grade) gradeIn(GradesOf(slot), *gradeOf(slot)) = *grade;
    if (grade) return std::string(stored);
    const std::string lacking = WhyNoGradeIsTaken();
    return lacking.empty() ? "The grades are " + gradeNames() + "." : lacking;
  };
  column.adorn = [=, this, rule = column.adorn](int slot, CellLook& look) {
    rule(slot, look);
    if (!gradeOf(slot)) return;
    const ScheduleLine line = ScheduleLineOf(schedule_->now.slots[slot]);
    const bool earnsCredit = IsGradeSlotForCourse(*gradeOf(slot), allCourses[line.Course], line.Term);
    look.frame = earnsCredit ? CellLook::Frame::Strong : CellLook::Frame::Faint;
  };
  return column;
}

ScheduleGrid::Column ScheduleGrid::Comment() {
  Column column = Shown("Com", 3, Align::Center, {});
  column.column.text = [this](int slot) { return numberOrBlank(GradesOf(slot).comment[shownComment]); };
  column.longest = 2;
  column.store = [this](int slot, const std::string& typed) {
    const std::optional<int> comment = Num_FromTyped(typed, {0, 99});
    if (!comment) return "Enter the number of a comment, from 1 to 99.";
    GradesOf(slot).comment[shownComment] = *comment;
    return stored;
  };
  return column;
}

// What the user does

void ScheduleGrid::Show(Marks marks) {
  marks_ = marks;
  hasTyped_ = false;
  list_.Show(SlotsInScheduleOrder(schedule_->now));
  groupEnds_ = SlotsEndingTermGroups(schedule_->now, list_.rows);
  List_SelectRow(list_, -1);
  const ListCell start = window_.entered == Right::Grades ? FirstGrade() : ListCell{0, 0};
  List_StartAt(list_, start.row, start.col);
  List_ScrollToTop(list_);
}

// When grades are entered student by student, each student begins under the same heading.
ListCell ScheduleGrid::FirstGrade() const {
  if (!typedUnder_ || LacksHeading()) {
    const ScheduleSlot& first = schedule_->now.slots[list_.rows.front()];
    const auto heading = std::ranges::find_if(
        headings_, [&](const GradeHeading& each) { return GradeUnder(each, first, marks_).has_value(); });
    return {0, firstGradeColumn + (heading == headings_.end() ? 0 : static_cast<int>(heading - headings_.begin()))};
  }
  const auto row = std::ranges::find_if(list_.rows, std::bind_front(&ScheduleGrid::HasHeading, this));
  return {static_cast<int>(row - list_.rows.begin()), firstGradeColumn + *typedUnder_};
}

bool ScheduleGrid::HasHeading(int slot) const {
  return GradeUnder(headings_[*typedUnder_], schedule_->now.slots[slot], marks_).has_value();
}

bool ScheduleGrid::HasGrade(int slot, int heading) const {
  const std::optional<GradeColumn> column = GradeUnder(headings_[heading], schedule_->now.slots[slot], marks_);
  return column && gradeIn(GradesOf(slot), *column) != 0;
}

// True: the student has no class with that heading. What is typed would replace a grade of another term.
bool ScheduleGrid::LacksHeading() const {
  return typedUnder_ && std::ranges::none_of(list_.rows, std::bind_front(&ScheduleGrid::HasHeading, this));
}

void ScheduleGrid::Select(int slot) {
  list_.Open({static_cast<int>(std::ranges::find(list_.rows, slot) - list_.rows.begin()), sectionColumn});
}

ScheduleGrid::Place ScheduleGrid::place() const {
  const ListCell cell = List_SelectedCell(list_);
  if (cell.row < 0) return {};
  const ScheduleSlot& slot = schedule_->now.slots[list_.rows[cell.row]];
  return {slot.course, slot.section, cell.col};
}

bool ScheduleGrid::GoBack(const Place& place) {
  if (place.column < 0) return true;
  const auto row = std::ranges::find_if(list_.rows, [&](int n) {
    const ScheduleSlot& slot = schedule_->now.slots[n];
    return slot.course == place.course && slot.section == place.section;
  });
  if (row == list_.rows.end()) return false;
  List_SelectCell(list_, {static_cast<int>(row - list_.rows.begin()), place.column});
  return true;
}

bool ScheduleGrid::Accept(ItemId hit) {
  const DlgEvent::What what = Dlg_Event().what;
  if (hit == item_ && what == DlgEvent::Hit)
    hasTyped_ |= LacksHeading() && !Dlg_Event().byKey;  // the user means the clicked one
  if (!list_.Accept(hit)) return false;
  if (hit != CellEditorOf(item_) || what != DlgEvent::Changed) return true;
  const ListCell cell = List_SelectedCell(list_);
  const int heading = cell.col - firstGradeColumn;
  const bool isFirstGrade = !hasTyped_ && heading >= 0 && heading < static_cast<int>(headings_.size());
  if (isFirstGrade && window_.entered == Right::Grades && LacksHeading()) {
    const std::string typed = DlgItem_GetText(CellEditorOf(item_));
    list_.Show(list_.rows);  // drops what was typed
    WarningBox(Refusal_Text(typed, Fmt("This student has no class with a grade under %s.  Click on another grade to "
                                       "change that one.",
                                       headings_[*typedUnder_].title)));
    DlgItem_SelectText(window_.find);
    return false;
  }
  if (!mayChange(heading < 0 ? Right::Schedules : Right::Grades)) {
    list_.Show(list_.rows);  // drops what was typed
    return false;
  }
  if (isFirstGrade && (!typedUnder_ || !HasGrade(list_.rows[cell.row], heading))) {  // otherwise it is a correction
    typedUnder_ = heading;
    hasTyped_ = true;
  }
  return true;
}
}  // namespace scheduling
