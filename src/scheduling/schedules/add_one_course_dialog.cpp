#include "scheduling/schedules/add_one_course_dialog.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/list_codes.h"
#include "platform/lists.h"
#include "scheduling/course_columns.h"
#include "scheduling/occupancy.h"
#include "scheduling/schedule_slots.h"
#include "session/preferences.h"

namespace {
using Row = const CourseSection&;
constexpr int form = 336, numberAndName = 2;
constexpr ItemId showAll = 1001, list = 2601;

std::vector<ListColumn<CourseSection>> columns(const SectionTally& tally) {
  const auto load = [&tally](Row r) {
    return Fmt("%d%s", SectionTally_Get(r.course, r.section, tally),
               SectionTally_IsFull(r.course, r.section, tally) ? "Full" : "");
  };
  return {{"Crs#", 4, Align::Right, [](Row r) { return std::to_string(r.course); }},
          {"Course", 20, Align::Left, [](Row r) { return scheduling::CourseNameOf(r.course); }},
          {"Term", 6, Align::Left, [](Row r) { return TermNames[GetSectionTerm(r.course, r.section).value_or(0)]; }},
          {"Period", 4, Align::Left, [](Row r) { return FormatSectionPeriod(r.course, r.section); }},
          {"Load", 6, Align::Right, load},
          {"Days Met", 12, Align::Left, [](Row r) { return Sect_DaysMetToText(r.course, r.section); }},
          {"Teacher", 17, Align::Left, [](Row r) { return GetSectionTeacherName(r.course, r.section); }},
          {"Room", 17, Align::Left, [](Row r) { return GetSectionRoomName(r.course, r.section); }}};
}

std::vector<CourseSection> sectionsFor(const StuSchedGradesRec& schedule, int grade) {
  scheduling::Occupancy taken;
  for (const ScheduleSlot& slot : schedule.slots) taken.add(slot.course, slot.section);
  std::vector<CourseSection> sections;
  for (const int course : CoursesOfferedTo(grade))
    for (const int section : ListActiveSectionsSorted(course))
      if (Preferences.ShowAllAvailableCourses || taken.fits(course, section)) sections.push_back({course, section});
  return sections;
}

bool isIn(const StuSchedGradesRec& schedule, Row r) {
  return std::ranges::any_of(
      schedule.slots, [&](const ScheduleSlot& slot) { return slot.course == r.course && slot.section == r.section; });
}
}  // namespace

std::optional<CourseSection> AddOneCourseDialog(const StuSchedGradesRec& schedule, int grade,
                                                const SectionTally& tally) {
  const DlgScope dialog(form);
  RowList<CourseSection> sections(list, columns(tally), {.doubleClick = OK});
  List_NameBy(sections, numberAndName);
  List_SetNone(sections, "No section of this grade's courses fits. Courses To Add says which courses a grade has.");
  sections.Show(sectionsFor(schedule, grade));
  DlgItem_SetCheck(showAll, Preferences.ShowAllAvailableCourses);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(OK, sections.Selected() != nullptr);
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    const CourseSection* chosen = hit == OK ? sections.Selected() : nullptr;
    if (chosen && !isIn(schedule, *chosen)) return *chosen;
    if (chosen)
      WarningBox("The student is in this section of " + scheduling::CourseInText(chosen->course) + " already.");
    if (hit != showAll) continue;
    Preferences.ShowAllAvailableCourses = DlgItem_GetCheck(showAll);
    sections.Show(sectionsFor(schedule, grade));
    List_SelectRow(sections, -1);
    DlgItem_SelectText(list);  // the user types a course next
  }
}
