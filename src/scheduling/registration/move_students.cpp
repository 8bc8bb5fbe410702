#include "scheduling/registration/move_students.h"
#include "platform/typed_number.h"

#include <algorithm>

#include "reports/result_list.h"
#include "scheduling/course_columns.h"
#include "scheduling/locked_schedules.h"
#include "scheduling/registration/full_schedules.h"
#include "scheduling/report_options.h"
#include "scheduling/schedule_slots.h"
#include "scheduling/schedules/schedule_edits.h"
#include "session/login.h"
#include "session/rights.h"
#include "students/named_students.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
struct MoveStudentsOptions {
  enum { Move = 1, Copy };
  int action = Move;
  ScheduleSlot source = {}, destination = {};  // source section 0: the students without one
};
using Options = MoveStudentsOptions;

struct SectionItems {
  ItemId course, name, popup;
  int menu;
  const char* noSection;
};

// A typed course, and the popup of its sections.
class SectionChoice {
 public:
  SectionChoice(const SectionItems& items, ScheduleSlot& chosen, const std::optional<SectionTally>& tally)
      : items_(items), chosen_(chosen), tally_(tally) {
    DlgItem_SetText(items_.course, "0");
    showCourse();
  }

  void accept(ItemId hit) {
    if (hit == items_.popup && Popup_TrackAtItem(hit, position_))
      chosen_.section = static_cast<std::uint8_t>(choices_[position_ - 1].value);
    if (hit != items_.course || Dlg_Event().what != DlgEvent::Changed) return;
    const std::optional<int> course = Num_FromTyped(DlgItem_GetText(hit), {0, CourseCount - 1});
    if (course == chosen_.course) return;
    chosen_ = {.course = static_cast<std::int16_t>(course.value_or(0))};
    showCourse();
    if (!course) DlgItem_Refuse(hit, CourseNumberExpected());
  }

  bool hasCourse() const {  // false: the user has been told
    if (chosen_.course > 0) return true;
    DlgItem_Refuse(items_.course, "Please enter a valid course number.");
    return false;
  }

 private:
  void showCourse() {
    DlgItem_SetText(items_.name, CourseNameOf(chosen_.course));
    choices_ = SectionChoices(chosen_, tally_);
    choices_.front().text = items_.noSection;
    Menu& menu = Popup_Menu(items_.menu) = {};
    for (const SlotChoice& choice : choices_) menu.items.push_back(choice.text);
    position_ = 1;
    Popup_Show(items_.popup, items_.menu, position_);
    DlgItem_Enable(items_.popup, chosen_.course > 0);
  }

  const SectionItems items_;
  ScheduleSlot& chosen_;
  const std::optional<SectionTally>& tally_;
  std::vector<SlotChoice> choices_;
  int position_ = 1;
};

struct Moved {
  std::vector<StudentSlots> students;
  bool takesGrades = false;                 // into another course or term
  int seated = 0;                           // already in the destination
  std::vector<std::string> inside, noRoom;  // left out: those already there, and those with full schedules
};

bool isOf(const ScheduleSlot& section, const ScheduleSlot& slot) {
  return slot.course == section.course && slot.section == section.section;
}

Moved moved(const StudentRun& run, const Options& options) {
  const auto& [action, source, destination] = options;
  Moved result;
  result.seated = SectionTally_Get(destination.course, destination.section, BuildSectionTally(run));
  for (const RunStudent& student : members(run)) {
    std::vector<ScheduleSlot> slots = FilledSlots(*student.grades);
    bool isChanged = false, isThere = false, isFull = false;
    for (std::size_t n = 0, count = slots.size(); n < count; ++n) {
      if (!isOf(source, slots[n])) continue;
      isThere = std::ranges::any_of(slots, [&](const ScheduleSlot& slot) { return isOf(destination, slot); });
      if (isThere) break;
      if (action == Options::Move) {
        result.takesGrades |= HasGrades(slots[n]) && GradesMoveWith(slots[n], destination);
        slots[n] = {destination.course, destination.section, 0, slots[n].first, slots[n].midterm};
        isChanged = true;
      } else if (slots.size() < SlotsOfASchedule) {
        slots.push_back(destination);
        isChanged = true;
      } else {
        isFull = true;
      }
    }
    if (isChanged)
      result.students.push_back({student.summary->StuRefNum, std::move(slots)});
    else if (isThere || isFull)
      (isThere ? result.inside : result.noRoom).push_back(NameAndNumber(*student.summary));
  }
  return result;
}

std::string sectionLine(const ScheduleSlot& slot) {
  return Fmt("Course: %d  ", slot.course) + (slot.section ? SectionText(slot.course, slot.section, {}) : "Unscheduled");
}

bool confirm(const Options& options, const Moved& change) {
  constexpr ItemId intro = 2501, count = 2502, from = 2503, to = 2504, gradesNote = 2505, capacityNote = 2506;
  const bool moves = options.action == Options::Move;
  const DlgScope dialog(332);
  Win_SetTitle(dialog, moves ? "Move Students" : "Copy Students");
  DlgItem_SetText(intro, moves ? "You are about to move:" : "You are about to copy:");
  DlgItem_SetText(count, StudentsText(change.students.size()));
  DlgItem_SetText(from, sectionLine(options.source));
  DlgItem_SetText(to, sectionLine(options.destination));
  DlgItem_Show(gradesNote, change.takesGrades);
  const int capacity = GetSectionCapacity(options.destination.course, options.destination.section).value_or(0);
  const int seated = change.seated + static_cast<int>(change.students.size());
  DlgItem_SetText(capacityNote, Fmt("The section will have %d students, but a capacity of %d.", seated, capacity));
  DlgItem_Show(capacityNote, capacity > 0 && seated > capacity);
  return Win_Asks(dialog);
}

std::vector<std::uint32_t> whoMoves(const Moved& change) {
  std::vector<std::uint32_t> students;
  for (const StudentSlots& student : change.students) students.push_back(student.stuRefNum);
  return students;
}

bool tellAndConfirm(const Options& options, const Moved& change) {
  if (!change.inside.empty())
    RunResultList({.title = "Move Students",
                   .text = "Already in the destination section, and therefore left out:",
                   .printedTitle = "  Students who are already in the destination section.",
                   .rows = change.inside});
  if (!change.noRoom.empty()) TellFullSchedules("Move Students", change.noRoom);
  if (change.students.empty() && change.inside.empty() && change.noRoom.empty())
    WarningBox("No students were in the selected course section.");
  return !change.students.empty() && confirm(options, change);
}

Then MoveStudents(const Options& options) {
  std::vector<std::uint32_t> confirmed;
  std::string confirmedSection;
  for (;;) {
    Moved change;
    {  // other users enter grades, and must not wait for the answer
      LockedSchedules schedules;
      const std::optional<StudentRun> run = schedules.read();
      if (!run || !LoadCourseData()) return Then::Close;
      const ScheduleSlot& to = options.destination;
      if (to.section != 0 && !SectionInUse(to.course, to.section)) {
        WarningBox("Another user has deleted the section that you chose for the students.");
        return Then::Close;
      }
      change = moved(*run, options);
      if (!confirmed.empty() && whoMoves(change) == confirmed && sectionLine(to) == confirmedSection) {
        const int stored = schedules.store(change.students);
        WarningBox(stored == 0   ? "No students' schedules were updated."
                   : stored == 1 ? "Successfully updated the schedule for 1 student."
                                 : Fmt("Successfully updated schedules for %d students.", stored));
        return Then::Close;
      }
    }
    if (!tellAndConfirm(options, change)) return change.students.empty() ? Then::Stay : Then::Close;
    confirmed = whoMoves(change);
    confirmedSection = sectionLine(options.destination);
  }
}

void askWhatToMove() {
  constexpr ItemId action = 2701, sourceCourse = 1101;
  constexpr int actionMenu = 16600;
  const std::optional<SectionTally> tally = BuildSectionTally();
  const DlgScope dialog(331);
  Options options;
  Popup_Show(action, actionMenu, options.action);
  SectionChoice source({sourceCourse, 2501, 2702, 16601, " Unscheduled Students"}, options.source, tally);
  SectionChoice destination({1102, 2502, 2704, 16602, " -"}, options.destination, tally);
  DlgItem_SelectText(sourceCourse);
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != Cancel;) {
    if (hit == action) Popup_TrackAtItem(hit, options.action);
    source.accept(hit);
    destination.accept(hit);
    if (hit != OK || !source.hasCourse() || !destination.hasCourse()) continue;
    if (options.destination.section == 0)
      WarningBox("Please select a destination section.");
    else if (MoveStudents(options) == Then::Close)
      return;
  }
}
}  // namespace
}  // namespace scheduling

void MoveStudentsCommand() {
  if (!MayChange(Right::Schedules) || !Login_IsOneSchool()) return;
  const std::optional<ScheduleLock> lock = IsScheduleLocked();
  if (!lock) return;
  if (*lock != ScheduleLock::None)
    WarningBox("Some schedules are locked.  Doing a Move Students operation will alter some students' schedules.");
  if (!scheduling::loadCoursesAndTeachers()) return;
  scheduling::askWhatToMove();
}
