#include "scheduling/schedules/schedule_window.h"

#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "office/reports/student_printout.h"
#include "platform/alerts.h"
#include "platform/main_window.h"
#include "scheduling/edited_schedule.h"
#include "scheduling/schedule_heading.h"
#include "scheduling/schedule_slots.h"
#include "scheduling/schedules/add_one_course_dialog.h"
#include "scheduling/schedules/credit_panel.h"
#include "scheduling/schedules/schedule_grid.h"
#include "scheduling/student_forms/student_schedules.h"
#include "session/login.h"
#include "session/preferences.h"
#include "staff/teachers_rooms.h"
#include "students/windows/navigator.h"

namespace scheduling {
namespace {
constexpr int form = 215, sizeSlot = 2, gradesWithoutAdults = 7800, EditStudentData = 310;
constexpr ItemId midterms = 1001, printScreen = 1061, save = 1062, done = 1063, general = 1064, add = 1065,
                 printSchedule = 1066, find = 1101, grid = 2601, grades = 2711, bar = 2800;

constexpr ItemId holderHasLeft = 563;  // a hit of no item
constexpr Seconds1904 aMinute = 60;    // courses and sections are read anew after it: others change and fill them

bool mayChangeAnything() { return MayChange(Right::Schedules) || MayChange(Right::Grades); }
Then closeUnless(bool isShown) { return isShown ? Then::Stay : Then::Close; }

class Window {
 public:
  explicit Window(Right entered);
  ~Window() { LeaveSchedule(schedule_); }
  void run();

 private:
  void preview(int recordNumber);
  bool show(int recordNumber);  // false: it can't be read, and the user has been told
  bool showAgain();
  const std::optional<SectionTally>& tally();
  void followCourses();

  bool mayChange(Right);
  bool accept(ItemId hit);
  bool store();
  bool mayLeave();
  void addCourse();
  Then print(const std::function<void()>& report);
  Then handle(ItemId hit);
  ItemId idle() { return access_.pause() ? holderHasLeft : 0; }

  bool isChanged() const { return schedule_.isChanged() || grid_.IsTyping() || credits_.changed; }

  DlgScope dialog_{form};
  const NoLockWait whetherOthersHoldIt_;
  RecordAccess access_{AccessToSchedule()};
  EditedSchedule schedule_;
  std::optional<SectionTally> tally_;  // read when it is needed
  Seconds1904 talliedAt_ = 0, coursesReadAt_ = Date_Now();
  bool isOld_ = false;  // others may have changed what is shown
  ScheduleGrid grid_;
  Fields<StuSchedGradesRec> credits_{PreviousCreditFields()};
  StudentNavigator steps_;
};

Window::Window(Right entered)
    : grid_(grid, schedule_.now,
            {.mayChange = std::bind_front(&Window::mayChange, this),
             .tally = std::bind_front(&Window::tally, this),
             .entered = entered,
             .find = find}),
      steps_({.leave = [this] { return mayLeave(); },
              .preview = [this](int n) { preview(n); },
              .show = [this](int n) { return show(n); }},
             grades, gradesWithoutAdults, find, bar) {
  DlgItem_Enable(add, mayChangeAnything());
  DlgItem_Enable(midterms, MayRead(Right::Grades));
  DlgItem_Enable(general, MayRead(Right::StudentGeneralData));
  DlgItem_Enable(printSchedule, MayRead(Right::Schedules));
  Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
}

void Window::preview(int recordNumber) {
  ShowScheduleHeading(MemoryList[static_cast<std::size_t>(recordNumber)]);
  access_.clear();
}

// The window may stand open all day, while others change the courses. What has been typed belongs to those that it
// shows.
void Window::followCourses() {
  if (Date_Now() < coursesReadAt_ + aMinute || schedule_.isChanged()) return;
  LoadCourseData();
  LoadAllTeachersAndRooms();
  coursesReadAt_ = Date_Now();
}

bool Window::show(int recordNumber) {
  followCourses();
  const std::optional<EditedSchedule> loaded = LookAtSchedule(recordNumber, mayChangeAnything());
  if (!loaded) return false;
  schedule_ = *loaded;
  ShowScheduleHeading(schedule_.student);
  ShowAccess(access_, schedule_);
  grid_.Show(grid_.marks());  // who enters midterm grades goes on with them
  credits_.Replace(schedule_.now);
  ShowStudentCredits(schedule_.now, schedule_.student.Grade);
  return true;
}

bool Window::showAgain() {  // what is typed next stands where the user was
  const ScheduleGrid::Place place = grid_.place();
  if (!show(schedule_.recordNumber)) return false;
  if (!grid_.GoBack(place)) DlgItem_SelectText(find);
  return true;
}

const std::optional<SectionTally>& Window::tally() {
  if (tally_ && Date_Now() < talliedAt_ + aMinute) return tally_;
  followCourses();
  tally_ = BuildSectionTally();
  talliedAt_ = Date_Now();
  return tally_;
}

bool Window::mayChange(Right right) {
  if (!MayChange(right)) {
    Alert_ReadOnlyRights();
    return false;
  }
  isOld_ = !HoldSchedule(schedule_);
  ShowAccess(access_, schedule_);
  return !isOld_;
}

bool Window::accept(ItemId hit) {
  const StuSchedGradesRec before = schedule_.now;
  if (!grid_.Accept(hit)) {
    DlgItem_SetCheck(midterms, grid_.marks() == Marks::Midterm);
    return false;
  }
  if (!credits_.Accept(hit, schedule_.now)) return false;
  if (IsPreviousCredit(hit) && Dlg_Event().what == DlgEvent::Changed) {
    if (mayChange(Right::Grades))
      FollowPreviousCredit(hit, schedule_.stored, schedule_.now);
    else
      credits_.Replace(schedule_.now);
  }
  if (schedule_.now != before) ShowStudentCredits(schedule_.now, schedule_.student.Grade);
  return true;
}

bool Window::store() {
  const StuSchedGradesRec before = schedule_.stored, typed = schedule_.now;
  if (!SaveSchedule(schedule_)) {
    if (schedule_.now != typed) grid_.Show(grid_.marks());
    return false;
  }
  if (tally_ && schedule_.student.IsMember) SectionTally_Replace(before, schedule_.stored, *tally_);
  return true;
}

bool Window::mayLeave() {
  if (!accept(0)) return false;
  const std::string name = FormatStudentName_LastFirst(schedule_.student);
  const auto saveSchedule = [this] { return store(); };
  if (AskSaveChanges(schedule_.isChanged(), saveSchedule, {.whose = name}) == Leaving::Stay) return false;
  LeaveSchedule(schedule_);
  return true;
}

void Window::addCourse() {
  if (!IsActiveGradeStudentInBuilding(schedule_.student) || !mayChange(Right::Schedules)) return;
  ScheduleSlot* const empty = FirstEmptySlot(schedule_.now);
  if (!empty) return WarningBox(ScheduleIsFull);
  if (!tally()) return;
  const std::optional<CourseSection> chosen = AddOneCourseDialog(schedule_.now, schedule_.student.Grade, *tally());
  if (!chosen) return;
  *empty = SlotForSection(chosen->course, chosen->section);
  grid_.Show(grid_.marks());
  grid_.Select(static_cast<int>(empty - schedule_.now.slots.data()));
}

Then Window::print(const std::function<void()>& report) {  // of what is stored
  if (!mayLeave()) return Then::Stay;
  access_.leave();
  report();
  return closeUnless(show(schedule_.recordNumber));
}

Then Window::handle(ItemId hit) {
  const int student = schedule_.recordNumber;
  switch (hit) {
    case midterms: grid_.Show(DlgItem_GetCheck(midterms) ? Marks::Midterm : Marks::Final); break;
    case add: addCourse(); break;
    case printScreen:
      return print([&] { GeneralData_PrintStudent(student, StudentData::Schedule, grid_.marks() == Marks::Midterm); });
    case printSchedule: return print([&] { PrintSchedulesFromEditWindow(student); });
    case save:
      DlgItem_SelectText(find);
      return schedule_.isChanged() && store() ? closeUnless(show(student)) : Then::Stay;
    case general:
      if (!mayLeave()) break;
      Main_Post(EditStudentData);
      return Then::Close;
    case done: return mayLeave() ? Then::Close : Then::Stay;
  }
  return Then::Stay;
}

void Window::run() {
  if (steps_.Student() == 0) return WarningBox("This building has no students.");
  if (steps_.Go(EditStudentPosition) == Navigator::Close) return;
  Win_Show(dialog_);
  DlgItem_SelectText(find);
  for (Then then = Then::Stay; then == Then::Stay;) {
    if (std::exchange(isOld_, false) && !showAgain()) return;
    if (!isChanged()) ReleaseUnchanged(access_, schedule_);
    DlgItem_Enable(save, isChanged());
    const ItemId hit = Dlg_Modal([this] { return idle(); });
    if (!accept(hit)) continue;
    if (hit == holderHasLeft && !isChanged() && !access_.follow([this] { return showAgain(); })) return;
    const Navigator::Did did = steps_.Accept(hit);
    if (did == Navigator::Close) return;
    if (did == Navigator::Nothing) then = handle(hit);
  }
}
}  // namespace
}  // namespace scheduling

static void openFor(Right entered) {
  if ((!MayRead(Right::Schedules) && !MayRead(Right::Grades)) || !Login_IsOneSchool()) return;
  if (!ReadAdminInfo_AllBuildings()) return WarningBox("Unable to refresh the admin info settings.");
  if (ReadGradeNames() && LoadCourseData() && LoadAllTeachersAndRooms()) scheduling::Window(entered).run();
}

void SchedGradesWin_Open() { openFor(Right::Schedules); }

void EditGradesCommand() {
  if (MayChange(Right::Grades) && LoadGradingTables())
    if (const std::string lacking = scheduling::WhyNoGradeIsTaken(); !lacking.empty()) WarningBox(lacking);
  openFor(Right::Grades);
}
