#include "scheduling/student_report_options.h"

#include "attendance/day_fields.h"
#include "attendance/reason_list.h"
#include "scheduling/term_choice.h"
#include "session/preferences.h"
#include "students/windows/which_students.h"

namespace {
constexpr WhichItems whichItems{.kinds = 2401,
                                .from = 1101,
                                .to = 1102,
                                .pickUp = 1103,
                                .find = 1107,
                                .students = 2601,
                                .chosen = 2602,
                                .add = 1062,
                                .remove = 1063};
constexpr ItemId chooseReasons = 1061, reasonsSummary = 2520, termBox = 2510, fileCardLabels = 1002,
                 includePhoto = 1003;
constexpr ItemId dayItems[] = {2504, 1104, 2506, 2505, 1105, 2507};
constexpr TermItems termItems{.popup = 2702, .firstRadio = 2421};

struct Days {
  int from, to;
  bool operator==(const Days&) const = default;
};
}  // namespace

bool CompleteStudentChoice(WhichStudents& which, StudentSelection& students) {
  const bool formerStudentsToo = Dlg_Event().alt;
  if (!which.Complete()) return false;
  students.members = !formerStudentsToo;
  return true;
}

bool ReferenceCardsOptionsDialog(ReferenceCardsOptions& options, const SchoolCalendar& calendar) {
  const DlgScope dialog(116);
  WhichStudents which(whichItems, options.students);
  Fields<Days> fields({Field_Day(1104, 2506, &Days::from, calendar, 1, Weekday::None),
                       Field_Day(1105, 2507, &Days::to, calendar, calendar.today(), Weekday::None)});
  Days days{1, calendar.today()};
  fields.Show(days);
  const bool withReasons = options.Mode == ReferenceCardsOptions::ClassroomAttendance;
  for (const ItemId item : {chooseReasons, reasonsSummary}) DlgItem_Show(item, withReasons);
  for (const ItemId item : {termBox, fileCardLabels, includePhoto}) DlgItem_Hide(item);
  which.SelectField();
  Win_Show(dialog);
  for (;;) {
    if (withReasons) DlgItem_SetText(reasonsSummary, ReasonsSummary(options.Reasons));
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, days) || which.Accept(hit)) continue;
    if (hit == Cancel) return false;
    if (hit == chooseReasons) ValidReasonsDialog(options.Reasons);
    if (hit != OK || !CompleteStudentChoice(which, options.students)) continue;
    Days_PutInOrder(days.from, days.to, calendar);
    options.FromDay = days.from;
    options.ToDay = days.to;
    return true;
  }
}

bool ReferenceCardsOptionsDialog(ReferenceCardsOptions& options) {
  const DlgScope dialog(116);
  Win_SetTitle(dialog, "Reference Cards");
  WhichStudents which(whichItems, options.students);
  for (const ItemId item : dayItems) DlgItem_Hide(item);
  for (const ItemId item : {chooseReasons, reasonsSummary}) DlgItem_Hide(item);
  TermChoice_Show(termItems, options.term);
  DlgItem_SetCheck(fileCardLabels, options.FileCardLabels);
  which.SelectField();
  Win_Show(dialog);
  for (;;) {
    const bool photoPossible = options.FileCardLabels && Preferences.PhotoVendor != 0;
    if (!photoPossible) options.IncludePhoto = false;
    DlgItem_Enable(includePhoto, photoPossible);
    DlgItem_SetCheck(includePhoto, options.IncludePhoto);
    const ItemId hit = Dlg_Modal();
    if (which.Accept(hit)) continue;
    TermChoice_Accept(termItems, hit, options.term);
    options.FileCardLabels = DlgItem_GetCheck(fileCardLabels);
    options.IncludePhoto = DlgItem_GetCheck(includePhoto);
    if (hit == Cancel) return false;
    if (hit == OK && CompleteStudentChoice(which, options.students)) return true;
  }
}
