#include "scheduling/aid/aid_window.h"

#include <algorithm>
#include <utility>

#include "platform/draw.h"
#include "platform/lists.h"
#include "scheduling/aid/aid_times.h"
#include "scheduling/conflicts/analysis_options.h"
#include "scheduling/course_columns.h"
#include "scheduling/course_draft.h"
#include "scheduling/scheduler/run_options.h"
#include "session/login.h"
#include "session/rights.h"
#include "sql/ensure.h"
#include "staff/teachers_rooms.h"

namespace scheduling {
namespace {
using Unit = const SchedAidUnit&;
constexpr ItemId next = OK, quit = Cancel, back = 1061, progressText = 2501, courseText = 2502, termsText = 2503,
                 periodsText = 2504, daysText = 2505, placedList = 2601, timesList = 2602, dayLoad = 2701;
constexpr int AutoModePause = 10;  // milliseconds

// The popups of teachers and of rooms.
struct Resource {
  ItemId item;
  int menu;
  const char* word;
  std::uint8_t CourseSectionRec::*number;
  std::string (*name)(int);
};
constexpr int Numbers = 100;
const Resource resources[] = {
    {2702, 20500, "Teacher", &CourseSectionRec::Teacher, [](int n) { return CurrentAdminInfo->TeacherNames[n].str(); }},
    {2703, 20600, "Room", &CourseSectionRec::Room, [](int n) { return CurrentAdminInfo->RoomNames[n].str(); }}};

// clang-format off
const std::vector<ListColumn<SchedAidUnit>> placedColumns{
    {"#",       4, Align::Right, [](Unit unit) { return std::to_string(unit.course); }},
    {"Course", 18, Align::Left,  [](Unit unit) { return CourseNameOf(unit.course); }},
    {"Section", 7, Align::Right, [](Unit unit) { return std::to_string(unit.section); }},
    {"Term",    5, Align::Left,  [](Unit unit) { return TermShortNames[GetSectionTermCode(unit.course, unit.section)]; }},
    {"Period",  6, Align::Right, [](Unit unit) { return FormatSectionPeriod(unit.course, unit.section); }}};
// clang-format on

std::string candidateText(const SchedAidCandidate& time) {
  std::string conflicts;
  if (time.teacherConflict) conflicts = time.roomConflict && time.overLoad ? "Tchr" : "Teacher";
  if (time.roomConflict) Str_AppendTo(conflicts, " & ", "Room");
  if (time.overLoad) Str_AppendTo(conflicts, " & ", "Load");
  return Fmt("%s - %d", TermNames[time.term], time.period) + (conflicts.empty() ? "" : "  *" + conflicts + " Conflict");
}

void showConstraints(Unit unit) {
  DlgItem_SetText(courseText, Fmt("%d  %s", unit.course, CourseNameOf(unit.course).c_str()));
  std::string terms, periods;
  for (const TermType term : GetSectionEligibleTermTypes(unit.course, unit.section))
    terms += Fmt("%s   ", TermShortNames[term]);
  for (int period = 0; period <= LastPeriodNumber; ++period)
    periods += GetSectionEligiblePeriods(unit.course, unit.section) >> period & 1 ? Fmt("%d  ", period) : ".  ";
  DlgItem_SetText(termsText, terms);
  DlgItem_SetText(periodsText, periods);
  DlgItem_SetText(daysText, Sect_DaysMetToText(unit.course, unit.section));
}

// Periods go down, the twelfths of the year across, under the terms of the course.
void drawDayLoad(const Rect& area, const AidTimes& times, TermType family) {
  constexpr int Twelfths = 12;
  const int width = area.width() / (Twelfths + 1), height = area.height() / (PeriodLimit + 1);
  const int inset = (height - Text_GetMetrics().lineHeight()) / 2;
  const auto draw = [&](double column, int row, std::string_view text) {
    Text_Draw(area.left + static_cast<int>(column * width), area.top + row * height + inset, text, Align::Center);
  };
  Pen_SetWidth(1);
  Pen_SetColor(PenLightGray);
  Rect_Frame(area);
  draw(0.5, 0, "Per");
  const int terms = TermFamilyPeriodCount(family);
  for (int n = 0; n < terms; ++n) {
    const int share = Twelfths / terms, left = area.left + (1 + n * share) * width;
    draw(1 + (n + 0.5) * share, 0, (terms <= 3 ? TermNames : TermShortNames)[TermOfFamily(family, n)]);
    Pen_Move(left, area.top);
    Pen_Line(left, area.bottom - 1);
  }
  for (int period = 0; period <= LastPeriodNumber; ++period) {
    draw(0.5, period + 1, std::to_string(period));
    for (int twelfth = 0; twelfth < Twelfths; ++twelfth) {
      const int days = times.daysTaught(twelfth, period);
      draw(twelfth + 1.5, period + 1, days > 0 ? std::to_string(days) : ".");
    }
  }
}

class AidWindow {
 public:
  AidWindow(CourseDraft& courses, std::vector<SchedAidUnit> units, const CoRequests& requests,
            const ConflictAnalysisOptions& options)
      : courses_(courses), units_(std::move(units)), requests_(requests), options_(options) {
    List_SetNone(candidates_, "No period is eligible for this section.");
    DlgItem_SetDrawProc(dayLoad, [this](const Rect& area) {
      drawDayLoad(area, times_, allCourses[units_[current_].course].CourseTermType);
    });
  }

  void run() {
    showUnit();
    Win_Show(dialog_);
    announce(next);
    while (handle(goesOnByItself_ ? Dlg_Modal([] { return next; }, AutoModePause) : Dlg_Modal()) == Then::Stay) {}
  }

 private:
  CourseSectionRec& section() { return allCourses[units_[current_].course].Sections[units_[current_].section - 1]; }
  bool isLast() const { return current_ + 1 == std::ssize(units_); }

  Then handle(ItemId hit) {
    goesOnByItself_ = false;
    if (hit == next) return placeSection();
    if (hit == quit) return mayQuit() ? Then::Close : Then::Stay;
    if (hit == back && current_ > 0) goTo(current_ - 1, hit);
    if (hit == timesList) offerFreeResources();
    for (std::size_t n = 0; n < std::size(resources); ++n)
      if (int position = 1; hit == resources[n].item && Popup_TrackAtItem(hit, position)) {
        section().*resources[n].number = static_cast<std::uint8_t>(offered_[n][position - 1]);
        goTo(current_, hit);
      }
    return Then::Stay;
  }

  static bool mayQuit() {
    return Alert_Warning(Alert::YesNo, {"Quitting will leave the course data untouched: all sections that you have "
                                        "placed are lost.\n\nDo you wish to quit the Scheduling Aid?"}) == Answer::Yes;
  }

  Then placeSection() {
    const SchedAidCandidate* time = candidates_.Selected();
    if (const std::string refusal = time ? missingResources() : "You must select 1 section."; !refusal.empty()) {
      WarningBox(refusal);
      return Then::Stay;
    }
    section().TermCode = static_cast<std::uint8_t>(time->term);
    section().Period = static_cast<std::uint8_t>(time->period);
    if (!isLast()) {
      goTo(current_ + 1, next);
      return Then::Stay;
    }
    courses_.now = allCourses;
    const bool isStored = courses_.save();
    allCourses = courses_.now;
    if (courses_.changed()) return Then::Stay;  // the user can try again
    if (isStored)
      WarningBox(
          "The Scheduling Aid has completed.  The Course Data has been updated with these master schedule changes.");
    return Then::Close;
  }

  void goTo(int unit, ItemId by) {
    current_ = unit;
    showUnit();
    announce(by);
  }

  void showUnit() {
    const auto placed = std::span(units_).first(current_);
    times_ = AidTimes(units_[current_], placed);
    placed_.Show({placed.begin(), placed.end()});
    List_SelectRow(placed_, current_ - 1);
    DlgItem_SetText(progressText, Fmt("%d/%zu Sections To Schedule", current_ + 1, units_.size()));
    showConstraints(units_[current_]);
    candidates_.Show(times_.candidates(requests_, options_.frame, options_.teacherLoadLimit));
    const std::vector<SchedAidCandidate>& rows = candidates_.Rows();
    const auto best = std::ranges::find_if_not(rows, &SchedAidCandidate::isTaken);
    List_ScrollToTop(candidates_);
    List_SelectRow(candidates_, rows.empty() ? -1 : best == rows.end() ? 0 : static_cast<int>(best - rows.begin()));
    offerFreeResources();
    DlgItem_Redraw(dayLoad);
    DlgItem_Enable(back, current_ > 0);
    DlgItem_SetText(next, isLast() ? "Done" : "Next");
  }

  // The section's own first, then none, then all that are free at the selected time.
  void offerFreeResources() {
    for (std::size_t n = 0; n < std::size(resources); ++n) {
      const Resource& resource = resources[n];
      const int own = section().*resource.number;
      std::string name = own < Numbers ? Str_Trim(resource.name(own)) : "";
      if (name.empty()) name = own == 0 ? "not assigned" : Fmt("%s #%d", resource.word, own);
      Menu& menu = Popup_Menu(resource.menu) = {{name, " -"}, resource.number == &CourseSectionRec::Teacher};
      offered_[n] = {own, 0};
      const SchedAidCandidate* time = candidates_.Selected();
      const std::set<int> busy = time ? times_.busy(resource.number, *time) : std::set<int>();
      for (int other = 1; other < Numbers; ++other) {
        if (other == own || busy.contains(other) || Str_Trim(resource.name(other)).empty()) continue;
        menu.items.push_back(Str_Trim(resource.name(other)));
        offered_[n].push_back(other);
      }
      Popup_Show(resource.item, resource.menu, 1);
    }
  }

  std::string missingResources() {
    const bool hasTeacher = section().Teacher > 0, hasRoom = section().Room > 0;
    if (hasTeacher && hasRoom) return "";
    return Fmt("Please select a %s for this section.", hasTeacher ? "room" : hasRoom ? "teacher" : "teacher and room");
  }

  std::string objection(bool isAuto) {  // to the best time
    if (isAuto && !missingResources().empty()) return missingResources();
    const SchedAidCandidate* best = candidates_.Selected();
    if (best && best->overLoad)
      return isAuto ? "Auto-mode stopped because the best time to offer this section would put the teacher over the "
                      "period load limit."
                    : "The best time to offer this section would put the teacher over the period load limit.";
    if (best && best->isTaken())
      return isAuto ? "Auto-mode stopped because there are no open periods for this teacher and room."
                    : "There are no open periods for this teacher and room.";
    return "";
  }

  void announce(ItemId by) {
    const bool isAuto = options_.autoMode && by == next;
    const std::string message = objection(isAuto);
    if (!message.empty()) WarningBox(message);
    if (isLast() && !std::exchange(hasReachedLast_, true))
      WarningBox(
          "Congratulations!  You've reached the last section to be placed.  After placing this section, please press "
          "the Done button to save the changes to the master schedule and exit.");
    goesOnByItself_ = isAuto && message.empty() && candidates_.Selected() && !isLast();
  }

  CourseDraft& courses_;
  const std::vector<SchedAidUnit> units_;
  const CoRequests& requests_;
  const ConflictAnalysisOptions options_;
  int current_ = 0;  // those before it are placed
  AidTimes times_{units_.front(), {}};
  std::vector<int> offered_[std::size(resources)];  // the numbers behind the popups' entries
  bool hasReachedLast_ = false, goesOnByItself_ = false;
  const DlgScope dialog_{106};
  RowList<SchedAidUnit> placed_{placedList, placedColumns};
  RowList<SchedAidCandidate> candidates_{timesList, {{.text = candidateText}}, {.doubleClick = next}};
};

bool BackupCoursesAndSections() {
  SqlErrorList e;
  if (SqlSucceeded(SqlBackupTable(e, names::Courses)) && SqlSucceeded(SqlBackupTable(e, names::CourseSections)))
    return true;
  DisplaySqlError("Unable to create a backup of the Course Data.", e);
  return false;
}
}  // namespace
}  // namespace scheduling

void SchedulingAidCommand() {
  using namespace scheduling;
  if (!MayChange(Right::Schedules) || !Login_IsOneSchool()) return;
  if (!LoadAllTeachersAndRooms() || !BackupCoursesAndSections()) return;
  CourseDraft::Kind plan = CourseTable();
  plan.join = [](auto& latest, auto& stored, auto& now, Overlap& both) {  // each section depends on the others
    return JoinValue(latest, stored, now, both);
  };
  CourseDraft courses(plan);
  const auto options = courses.openToChange() && courses.take() ? SchedulingAidOptionsDialog() : std::nullopt;
  if (!options || !mayScheduleIn(options->frame) || !SchedulingAid_CheckYearCourses()) return;
  const auto run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  const CoRequests requests(members(*run, options->fromGrade, options->toGrade), options->frame);
  const auto units = SchedulingAid_BuildUnits(requests, options->frame);
  if (!units) return;
  if (units->empty())
    return WarningBox("Nobody in these grades has requested a course with a section in this time frame.");
  AidWindow(courses, *units, requests, *options).run();
  allCourses = courses.stored();
}
