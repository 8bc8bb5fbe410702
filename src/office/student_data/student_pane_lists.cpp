#include "office/student_data/student_pane_lists.h"

#include <tuple>
#include <utility>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/rights.h"
#include "state/iowa/enrollment_history_dialogs.h"
#include "state/iowa/preschool.h"
#include "state/minnesota/early_education/registration_list.h"
#include "state/nebraska/program_facts/program_facts.h"
#include "state/wisconsin/student_data/secondary_disabilities.h"
#include "students/records/enrollment_history.h"

namespace {
constexpr ItemId programFacts = 2724, earlyEducation = 2771;

bool editEnrollment(int recordNumber, StudentRecords& r) {
  AttendanceRec attendance;
  const auto calendar = SchoolCalendar::load();
  if (!calendar) return false;
  if (recordNumber && ReadAttendanceRecord(recordNumber, false, attendance) == Access::Failed) return false;
  const auto firstDay = [&](const auto& stays) { return EntryDateFromAttendance(stays, attendance, *calendar); };
  CheckEnrollmentHistorySequence(r.enrollment);
  const bool changed = EditEnrollmentHistoryDialog(r.enrollment, r, firstDay);
  CheckEnrollmentHistorySequence(r.enrollment);
  return changed;
}

// These need Discipline rights here, too.
bool editRemovalsOf(StudentRecords& r) {
  if (!MayRead(Right::Discipline)) {
    WarningBox("You do not have access to Discipline.  See FILE->WHO AM I for more information.");
    return false;
  }
  const auto before = std::pair(r.removals, r.incidents);
  const bool changed =
      StateSelector == Wisconsin ? EditIncidentsDialog_WI(r.incidents, r) : EditRemovalsDialog(r.removals, r);
  if (MayChange(Right::Discipline) || before == std::pair(r.removals, r.incidents)) return changed;
  std::tie(r.removals, r.incidents) = before;
  Alert_ReadOnlyRights();
  return false;
}
}  // namespace

PaneLists::PaneLists() {
  const char* hidden = MayRead(Right::Discipline) ? nullptr : "You do not have access to Discipline.";
  if (StateSelector == Wisconsin)
    List_SetNone(incidents_.emplace(removals, IncidentColumns), hidden ? hidden : "No incidents");
  else
    List_SetNone(removals_.emplace(removals, RemovalColumns), hidden ? hidden : "No removals");
  if (StateSelector == Nebraska)
    List_SetNone(programFacts_.emplace(programFacts, ProgramFactColumns), "No program facts");
  if (StateSelector == Minnesota)
    List_SetNone(earlyEducation_.emplace(earlyEducation, EarlyEducationPaneColumns()), "No early education records");
  const std::vector<ListColumn<CustomValue>> customColumns = {
      {"Field Name", 32, Align::Left, [](const auto& c) { return c.name; }},
      {"Data Value", 0, Align::Left, [](const auto& c) { return c.value; }}};
  if (!Login_IsDistrictLevel()) List_SetNone(customValues_.emplace(customFields, customColumns), "No custom fields");
}

void PaneLists::Show(const StudentRecords& r) {
  if (removals_ && MayRead(Right::Discipline)) removals_->Show(NumberRemovals(r.removals));
  if (incidents_ && MayRead(Right::Discipline)) incidents_->Show(NumberIncidents(r.incidents));
  if (programFacts_) programFacts_->Show(r.programFacts);
  if (earlyEducation_) earlyEducation_->Show(r.earlyEducation);
}

void PaneLists::ShowCustomFields(std::uint32_t stuRefNum) {
  if (!customValues_) return;
  if (!customSet_) customSet_ = CustomFieldSet::load(false);
  std::vector<std::string> values;
  std::vector<CustomValue> rows;
  if (customSet_ && ReadStudentCustomValues(*customSet_, stuRefNum, values))
    for (int n = 0; const std::string& value : values) {
      const CustomFieldDescription& field = customSet_->field(n++);
      const std::size_t length = field.Length > 0 ? static_cast<std::size_t>(field.Length) : value.size();
      rows.push_back({field.ColumnName.str(), value.substr(0, length)});
    }
  customValues_->Show(std::move(rows));
}

ItemId PaneLists::ButtonOf(ItemId hit) {
  if (Dlg_Event().what == DlgEvent::KeyPress) return hit;  // a key only moves through the rows
  if (hit == removals) return editRemovals;
  if (hit == programFacts) return editFacts;
  return hit == customFields ? editCustom : hit;
}

bool PaneLists::Edit(ItemId button, int recordNumber, StudentRecords& r) {
  if (button == editEarly) return EarlyEducationDialog(r.earlyEducation, r);
  if (button == editPreschool) return EditPreschoolDataDialog(r, r);
  if (button == editFacts) return ProgramFactsDialog_NE(r.programFacts);
  if (button == editHistory) return editEnrollment(recordNumber, r);
  if (button == editRemovals) return editRemovalsOf(r);
  EditSecondaryDisabilitiesDialog(r, r.PrimaryDisability);
  return true;
}
