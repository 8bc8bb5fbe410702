#include "scheduling/schedules/schedule_window.h"

#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "office/reports/student_printout.h"
#include "platform/alerts.h"
#include "platform/main_window.h"
#include "scheduling/schedule_draft.h"
#include "scheduling/schedule_slots.h"
#include "scheduling/schedules/add_one_course_dialog.h"
#include "scheduling/schedules/credit_panel.h"
#include "scheduling/schedules/schedule_grid.h"
#include "scheduling/student_forms/student_schedules.h"
#include "session/login.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"
#include "students/windows/student_frame.h"

namespace scheduling {
namespace {
constexpr int EditStudentData = 310;
constexpr ItemId midterms = 1001, printScreen = 1061, general = 1064, add = 1065, printSchedule = 1066, readOnly = 2504,
                 grid = 2601;
constexpr Seconds1904 aMinute = 60;  // courses and sections are read again after it: others change and fill them

class Window : public StudentFrame {
 public:
  explicit Window(Right entered);

 private:
  void showHead(const StudentSummaryRecord& student) override { ShowScheduleHeading(student); }
  bool show() override;
  void showSchedule();
  const std::optional<SectionTally>& tally();
  void followCourses();

  bool accept(ItemId hit) override;
  bool take(const ScheduleGrid::Place&);
  bool changed() const override { return schedule_->changed() || grid_.IsTyping() || credits_.IsTyping(); }
  bool save() override;
  void addCourse();
  Then print(const std::function<void()>& report);
  Then handle(ItemId hit) override;

  std::optional<ScheduleDraft> schedule_;
  std::optional<SectionTally> tally_;  // read when it is needed
  Seconds1904 talliedAt_ = 0, coursesReadAt_ = Date_Now();
  ScheduleGrid grid_;
  Fields<StuSchedGradesRec> credits_{PreviousCreditFields()};
};

Window::Window(Right entered)
    : StudentFrame({.id = 215, .sizeSlot = 2, .grades = 2711, .done = 1063, .save = 1062, .readOnly = readOnly}),
      grid_(grid, schedule_, {.tally = std::bind_front(&Window::tally, this), .entered = entered, .find = find}) {
  DlgItem_Enable(add, MayChange(Right::Schedules) || MayChange(Right::Grades));
  DlgItem_Enable(midterms, MayRead(Right::Grades));
  DlgItem_Enable(general, MayRead(Right::StudentGeneralData));
  DlgItem_Enable(printSchedule, MayRead(Right::Schedules));
}

// The window may be open all day while others change the courses. Unsaved changes belong to the courses that it shows.
void Window::followCourses() {
  if (Date_Now() < coursesReadAt_ + aMinute || schedule_->changed()) return;
  LoadCourseData();
  LoadAllTeachersAndRooms();
  coursesReadAt_ = Date_Now();
}

bool Window::show() {
  schedule_.emplace(ScheduleOf(recordNumber()));
  if (!schedule_->open()) return false;
  followCourses();
  schedule_->showAccess(readOnly);
  showSchedule();
  return true;
}

void Window::showSchedule() {
  grid_.Show(grid_.marks());  // if midterm grades were shown, they still are
  credits_.Replace(schedule_->now);
  ShowStudentCredits(schedule_->now, student().Grade);
}

const std::optional<SectionTally>& Window::tally() {
  if (tally_ && Date_Now() < talliedAt_ + aMinute) return tally_;
  followCourses();
  tally_ = BuildSectionTally();
  talliedAt_ = Date_Now();
  return tally_;
}

bool Window::accept(ItemId hit) {
  const StuSchedGradesRec before = schedule_->now;
  const ScheduleGrid::Place place = grid_.place();
  if (!grid_.Accept(hit)) {
    DlgItem_SetCheck(midterms, grid_.marks() == Marks::Midterm);
    return false;
  }
  if (!credits_.Accept(hit, schedule_->now)) return false;
  if (IsPreviousCredit(hit) && Dlg_Event().what == DlgEvent::Changed) {
    if (MayChange(Right::Grades)) {
      FollowPreviousCredit(hit, schedule_->stored(), schedule_->now);
    } else {
      Alert_ReadOnlyRights();
      credits_.Replace(schedule_->now);
    }
  }
  if (changed() && !take(place)) return false;
  if (schedule_->now != before) ShowStudentCredits(schedule_->now, student().Grade);
  return true;
}

// False: the schedule is shown as it is stored, with the same cell selected if it is still there.
bool Window::take(const ScheduleGrid::Place& place) {
  if (schedule_->take()) return true;
  showSchedule();
  if (!grid_.GoBack(place)) DlgItem_SelectText(find);
  return false;
}

bool Window::save() {
  const StuSchedGradesRec before = schedule_->stored();
  const bool isStored = SaveSchedule(*schedule_);
  if (tally_ && student().IsMember) SectionTally_Replace(before, schedule_->stored(), *tally_);
  showSchedule();
  return isStored;
}

void Window::addCourse() {
  if (!IsActiveGradeStudentInBuilding(student())) return;
  if (!MayChange(Right::Schedules)) return Alert_ReadOnlyRights();
  if (!take(grid_.place())) return;
  ScheduleSlot* const empty = FirstEmptySlot(schedule_->now);
  if (!empty) return WarningBox(ScheduleIsFull);
  if (!tally()) return;
  const std::optional<CourseSection> chosen = AddOneCourseDialog(schedule_->now, student().Grade, *tally());
  if (!chosen) return;
  *empty = SlotForSection(chosen->course, chosen->section);
  grid_.Show(grid_.marks());
  grid_.Select(static_cast<int>(empty - schedule_->now.slots.data()));
}

Then Window::print(const std::function<void()>& report) {  // of what is stored
  if (!leave()) return Then::Stay;
  report();
  return showAgain();
}

Then Window::handle(ItemId hit) {
  switch (hit) {
    case midterms: grid_.Show(DlgItem_GetCheck(midterms) ? Marks::Midterm : Marks::Final); break;
    case add: addCourse(); break;
    case printScreen:
      return print(
          [&] { GeneralData_PrintStudent(recordNumber(), StudentData::Schedule, grid_.marks() == Marks::Midterm); });
    case printSchedule: return print([&] { PrintSchedulesFromEditWindow(recordNumber()); });
    case general:
      if (!leave()) break;
      Main_Post(EditStudentData);
      return Then::Close;
  }
  return Then::Stay;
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
