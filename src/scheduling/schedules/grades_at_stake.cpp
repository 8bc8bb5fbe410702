#include "scheduling/schedules/grades_at_stake.h"

#include "platform/alerts.h"
#include "scheduling/course_columns.h"
#include "scheduling/schedule_slots.h"
#include "scheduling/schedules/schedule_edits.h"
#include "session/rights.h"

namespace scheduling {
namespace {
std::string placeOf(const ScheduleSlot& slot) {
  const TermType term = ScheduleLineOf(slot).Term;
  return CourseInText(slot.course) + (term == Term::None ? "" : std::string(", ") + TermNames[term]);
}
}  // namespace

bool MayDropGrades(const std::string& atStake, const std::string& question) {
  if (MayChange(Right::Grades)) return Alert_Warning(Alert::YesNo, {atStake + "\n\n" + question}) == Answer::Yes;
  WarningBox(atStake +
             "\n\nOnly a user with Make Changes access to Grades can delete them.  See FILE->WHO AM I for more "
             "information.");
  return false;
}

bool MayDropGradesOf(int course) {
  return MayDropGrades(CourseInText(course) + " has grades.", "Delete them with the course?");
}

bool ChangeSlot(ScheduleSlot& slot, ScheduleSlot changed) {
  if (HasGrades(slot) && changed.course == 0 && !MayDropGradesOf(slot.course)) return false;
  if (HasGrades(slot) && changed.course != 0 && GradesMoveWith(slot, changed)) {
    const std::string from = placeOf(slot), to = placeOf(changed);
    const Answer keeps = Alert_Warning(MayChange(Right::Grades) ? Alert::KeepGrades : Alert::MoveGrades, {from, to});
    if (keeps == Answer::Cancel) return false;
    if (keeps == Answer::No) changed.first = changed.midterm = {};
  }
  slot = changed;
  return true;
}
}  // namespace scheduling
