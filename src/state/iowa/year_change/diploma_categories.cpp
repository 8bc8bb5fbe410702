// Window: at the end of the year, seniors who have graduated and have no diploma category yet get the regular one.
#include "platform/alerts.h"
#include "session/student_index.h"
#include "sql/tables/student_columns.h"
#include "state/iowa/iowa_commands.h"
#include "state/iowa/submission/sri_checks.h"
#include "students/state_values.h"

namespace {
constexpr int regularDiploma = 1;

// Returns what to tell the user; empty: it failed.
std::string AssignRegularDiplomaCategory_IA() {
  AllOrNothing assigning;
  const auto run = states::lockOpenStudents() && RefreshMemoryList()
                       ? StudentRun::load(Rows::General | Rows::Contacts | Rows::Enrollment)
                       : std::nullopt;
  if (!run) return "";
  bool anySenior = false;
  std::vector<StudentValue> assigned;
  for (const states::Student& s : states::reportedStudents(*run)) {
    if (!iowa::isGraduating(s)) continue;
    anySenior = true;
    if (HasGraduatedBySummer(*s.contacts) && !s.general->IA_DiplomaCategory)
      assigned.push_back({static_cast<std::uint32_t>(s.slot), Arg(regularDiploma)});
  }
  if (!anySenior) return "No Seniors were found.";
  if (assigned.empty()) return "Every Graduating Senior already has a valid Diploma Category.  No changes were made.";
  if (SqlErrorList e; !SqlSucceeded(SqlSetColumn(e, names::Students, "IA_DiplomaCategory", assigned))) {
    DisplaySqlError(
        "There was a problem accessing some student data in the GENDATA file.  Please quit the program and try again.",
        e, SqlTextAlone);
    return "";
  }
  if (!assigning.keep()) return "";
  return assigned.size() == 1
             ? "A 'Regular Diploma' Diploma Category was assigned to 1 Senior."
             : Fmt("A 'Regular Diploma' Diploma Category was assigned to %zu Seniors.", assigned.size());
}
}  // namespace

void AssignSeniorsDiplomaCategory_IA() {
  constexpr char question[] =
      "This option is not used until the end of the school year.  Do you wish to continue assigning Diploma "
      "Categories?";
  if (!states::mayChangeStateData() || Alert_Warning(Alert::OkCancel, {question}) != Answer::Yes) return;
  const std::string result = AssignRegularDiplomaCategory_IA();
  if (!result.empty()) WarningBox(result);
}
