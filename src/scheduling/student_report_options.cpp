#include "scheduling/student_report_options.h"

#include "attendance/day_fields.h"
#include "attendance/reason_list.h"
#include "students/which_students.h"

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
constexpr ItemId chooseReasons = 1061, reasonsSummary = 2520;

struct Days {
  int from, to;
  bool operator==(const Days&) const = default;
};
}  // namespace

bool ReferenceCardsOptionsDialog(ReferenceCardsOptions& options, const SchoolCalendar& calendar) {
  const DlgScope dialog(116);
  WhichStudents which(whichItems, options.students);
  Fields<Days> fields({Field_Day(1104, 2506, &Days::from, calendar, 1, Weekday::None),
                       Field_Day(1105, 2507, &Days::to, calendar, SchoolDayCount, Weekday::None)});
  Days days{options.FromDay, options.ToDay};
  fields.Show(days);
  const bool withReasons = options.Mode == ReferenceCardsOptions::ClassroomAttendance;
  for (const ItemId item : {chooseReasons, reasonsSummary}) DlgItem_Show(item, withReasons);
  DlgItem_SelectText(whichItems.from);
  Win_Show(dialog);
  for (;;) {
    if (withReasons) DlgItem_SetText(reasonsSummary, ReasonsSummary(options.Reasons));
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, days) || which.Accept(hit)) continue;
    if (hit == Cancel) return false;
    if (hit == chooseReasons) ValidReasonsDialog(options.Reasons);
    if (hit != OK) continue;
    const bool formerStudentsToo = Dlg_Event().alt;
    if (!which.Complete()) continue;
    options.students.members = !formerStudentsToo;
    options.FromDay = std::min(days.from, days.to);
    options.ToDay = std::max(days.from, days.to);
    return true;
  }
}
