#include "forms/form_values.h"

#include <algorithm>
#include <tuple>

#include "attendance/reasons_cutoffs.h"
#include "forms/kind_rules.h"
#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/health_fields.h"
#include "platform/alerts.h"
#include "session/session.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/records/enrollment_history.h"
#include "students/student_values.h"

namespace {
bool loadHealth(FormRun& run) {
  auto health = HealthHistory::load(forms::HealthTypesOfForms);
  if (health) run.health = std::move(*health);
  return health.has_value();
}

bool loadAttendance(FormRun& run, const Form& form) {
  const auto calendar = SchoolCalendar::load();
  if (!calendar) return false;
  run.calendar = *calendar;
  run.today = calendar->today();
  run.criteria = forms::CriteriaOf(form, run.today);
  if (!std::ranges::all_of(run.criteria, PAList_DaysInBounds) || !ReadReasonsAndCutoffs()) return false;
  auto marks = PeriodMarks::load();
  if (marks) run.marks = std::move(*marks);
  return marks.has_value();
}
}  // namespace

std::optional<FormRun> FormRun::load(const Form& form) {
  auto students = StudentRun::load(forms::PrepareStudentRows());
  if (!students) WarningBox("There was a problem accessing some student data.");
  if (!students || !LoadAllTeachersAndRooms()) return {};
  FormRun run{std::move(*students)};
  const auto isHealth = [&](const FormItem& item) {
    return item.kind >= 0 && FindKind(form.type, item.kind)->right == Right::Health;
  };
  if (std::ranges::any_of(form.items, isHealth) && !loadHealth(run)) return {};
  if (std::ranges::any_of(form.items, forms::IsPeriodSummary) && !loadAttendance(run, form)) return {};
  return run;
}

bool FormRun::selects(const StudentSummaryRecord& student) const {
  return std::ranges::any_of(criteria, [&](const auto& criterion) { return PAList_Find(marks, criterion, student); });
}

namespace forms {

unsigned PrepareStudentRows() {
  if (inIowa()) UpdateEnrollmentHistoryEntryDates(true, LockedStudents::Building, LoggedInBuilding());
  return Rows::General | Rows::Contacts | Rows::Lunch | (inIowa() ? Rows::Enrollment : 0u);
}

std::vector<FoundContact> ContactsShown(const FormValues& v, int type) {
  constexpr int primary = 1, firstSlot = 8;
  const bool oneSlot = type >= firstSlot;
  auto found = contactsOf(v.run->students.contacts(), v.student.summary->StuRefNum, {.type = oneSlot ? 0 : type});
  std::erase_if(found, [&](const FoundContact& c) {
    const bool others = v.recipientOnly && c.link.RecordType == primary && c.contact.FamRefNum != v.recipient.FamRefNum;
    return others || (oneSlot && c.slot != type - firstSlot);
  });
  return found;
}

std::string SiblingsText(const FormValues& v) {
  if (v.recipient.FamRefNum == 0) return "";
  std::vector<RunStudent> siblings;
  for (const std::uint32_t ref : studentsOf(v.run->students.contacts(), v.recipient.FamRefNum, 1)) {
    const int slot = MemList_FindStudent(ref);
    if (slot <= 0 || slot == v.student.slot) continue;
    const RunStudent sibling = v.run->students.at(slot);
    if (sibling.summary->Grade != AdultGrade && sibling.lunch->LunchStatus != 'A') siblings.push_back(sibling);
  }
  std::ranges::sort(siblings, [](const RunStudent& a, const RunStudent& b) {
    return std::tuple(-a.summary->Grade, StudentNameKey(a.slot)) <
           std::tuple(-b.summary->Grade, StudentNameKey(b.slot));
  });
  std::string text;
  for (const RunStudent& sibling : siblings)
    text += (text.empty() ? "" : "; ") + Str_TrimTrailing(FormatStudentName_Full(*sibling.summary));
  return text;
}

}  // namespace forms
