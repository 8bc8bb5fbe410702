#include "scheduling/scheduler/run_options.h"

#include "session/preferences.h"
#include "session/session.h"
#include "students/windows/student_picker.h"

namespace scheduling {
namespace {
using Options = ScheduleRunOptions;
constexpr ItemId includeGroup = 2501;

Options lastOptions() {
  Options options;
  options.frame = lastTimeFrame();
  options.samePeriod = Preferences.SchedYearCoursesSamePeriod;
  options.quarters = Preferences.SchedQuartersBackToBack;
  options.trimesters = Preferences.SchedTrimestersDifferentTerms;
  options.byGender = Preferences.SchedBalanceByGender;
  if (Preferences.SchedConflictsInclude == Options::AllCourses) options.include = Options::AllCourses;
  return options;
}

Options remembered(const Options& options) {
  Preferences.SchedTimeFrame = options.frame;
  Preferences.SchedYearCoursesSamePeriod = options.samePeriod;
  Preferences.SchedQuartersBackToBack = options.quarters;
  Preferences.SchedTrimestersDifferentTerms = options.trimesters;
  Preferences.SchedBalanceByGender = options.byGender;
  Preferences.SchedConflictsInclude = options.include;
  return options;
}
}  // namespace

std::optional<Options> ScheduleIntoClassesDialog(RunPurpose purpose) {
  constexpr ItemId samePeriod = 1001, byGender = 1002, viewTotals = 1061;
  const bool isConflicts = purpose == RunPurpose::Conflicts;
  const DlgScope dialog(108);
  Win_SetTitle(dialog, isConflicts ? "Scheduling Conflicts" : "Schedule Into Classes");
  if (isConflicts) DlgItem_SetText(OK, "Print");
  for (const ItemId item : {samePeriod, byGender}) DlgItem_Show(item, !isConflicts);
  for (const ItemId item : {includeGroup, viewTotals}) DlgItem_Show(item, isConflicts);
  Options options = lastOptions();
  Fields<Options> fields({fromGrade(), toGrade(), Field_Radio(2401, 4, &Options::frame),
                          Field_Radio(2405, 2, &Options::include), Field_Check(samePeriod, &Options::samePeriod),
                          Field_Check(byGender, &Options::byGender), Field_Check(1003, &Options::quarters),
                          Field_Check(1004, &Options::trimesters)});
  fields.Show(options);
  DlgItem_SelectText(fromGradeField);
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != Cancel;) {
    if (!fields.Accept(hit, options)) continue;
    options.viewTotals = hit == viewTotals;
    if (hit != OK && hit != viewTotals) continue;
    options.putInOrder();
    return remembered(options);
  }
  return {};
}

std::optional<Options> ConflictsForAStudentDialog(RunPurpose purpose) {
  constexpr ItemId samePeriod = 1001, find = 1101, list = 2601;
  const bool isConflicts = purpose == RunPurpose::Conflicts;
  const DlgScope dialog(109);
  Win_SetTitle(dialog, isConflicts ? "Conflicts For A Student" : "Schedule A Student");
  DlgItem_Show(samePeriod, !isConflicts);
  DlgItem_Show(includeGroup, isConflicts);
  Options options = lastOptions();
  Fields<Options> fields({Field_Radio(2401, 2, &Options::include), Field_Radio(2403, 4, &Options::frame),
                          Field_Check(samePeriod, &Options::samePeriod), Field_Check(1002, &Options::quarters),
                          Field_Check(1003, &Options::trimesters)});
  fields.Show(options);
  CellList students = StudentPicker_Fill(list, find, {.doubleClick = OK});
  StudentPicker_SelectLast(students);
  DlgItem_SelectText(find);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(OK, StudentPicker_Selected(students) != 0);
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (!StudentPicker_TypeAhead(students, find, hit)) fields.Accept(hit, options);
    if (hit == list) DlgItem_SetTextNoFocus(find, "");
    options.recordNumber = StudentPicker_Selected(students);
    if (hit != OK || options.recordNumber == 0 || !NamePicker_IsMeant(find)) continue;
    StudentWindows_BeginWith(options.recordNumber);
    return remembered(options);
  }
}

TimeFrame lastTimeFrame() {
  const int frame = Preferences.SchedTimeFrame;
  return frame >= EntireYear && frame <= Trimester3Only ? static_cast<TimeFrame>(frame) : EntireYear;
}

bool mayScheduleIn(TimeFrame frame) {
  const std::optional<ScheduleLock> lock = IsScheduleLocked();
  if (!lock) return false;
  if (!TimeFrameIsLocked(frame, *lock)) return true;
  WarningBox(
      "Schedule information is locked for the time frame you selected.  Use Locking Options to unlock schedule "
      "information.");
  return false;
}
}  // namespace scheduling
