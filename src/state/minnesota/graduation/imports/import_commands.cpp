#include "state/minnesota/graduation/imports/import_commands.h"

#include "platform/alerts.h"
#include "session/rights.h"
#include "session/second_building.h"
#include "session/student_index.h"
#include "sql/save_lock.h"
#include "state/minnesota/graduation/imports/second_building_standards.h"
#include "students/named_students.h"
#include "students/records/grad_standards.h"

namespace {
std::optional<graduation::UpdatedStudents> importUnderLock() {
  const SecondBuilding secondBuilding;
  if (!secondBuilding.connected()) {
    WarningBox("Error logging in to second building.");
    return {};
  }
  if (!LoadGradStandardsInfo()) return {};
  const SaveLock lock({&names::Lock_Standards});
  return lock.held() ? graduation::ImportStandardsFrom2ndBuilding() : std::nullopt;
}
}  // namespace

void ImportGradStandardsFrom2ndBuilding() {
  if (!MayChange(Right::StateReporting)) return Alert_ReadOnlyRights();
  if (!RefreshMemoryList()) return;
  if (const auto updated = importUnderLock())
    WarningBox("Basic Standards were updated for " + StudentsText(updated->basic) + ", MCAs for " +
               StudentsText(updated->mca) + ", High Standards for " + StudentsText(updated->high) +
               ", and Narratives for " + StudentsText(updated->narratives) + ".");
}

void ImportTestResultsRetired() {
  WarningBox("This menu option has been retired.  Please use the option Grades - Transcripts - Import Test Scores.");
}

void ImportGradStandardsTFiles() { WarningBox("This option is not available for SQL."); }
