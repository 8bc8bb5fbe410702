#include "scheduling/scheduler/locking_options.h"

#include "platform/dialogs.h"
#include "scheduling/schedule_slots.h"
#include "session/login_dialogs.h"
#include "session/rights.h"
#include "sql/locks.h"

namespace {
constexpr ItemId firstChoice = 2401;
constexpr int Choices = 5;  // the locks in the order of their values; the last one is no lock

bool SetScheduleLock(int value) {
  if (!RowsAsRead("the locking options")) return false;
  SqlErrorList e;
  if (SqlSucceeded(SqlSetLockValue_LockTables(e, static_cast<std::int16_t>(value), names::Lock_Schedule)))
    return CommitEdits();
  DisplaySqlError("Error writing the schedule lock.", e);
  return false;
}

void ScheduleLockingOptions(ScheduleLock lock) {
  const DlgScope dialog(112);
  Radio_Check(firstChoice, lock == ScheduleLock::None ? Choices : static_cast<int>(lock));
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != Cancel;) {
    if (hit != OK) continue;
    if (!MayChange(Right::Schedules)) return Alert_ReadOnlyRights();
    if (AskAdministratorPassword() && SetScheduleLock(Radio_Get(firstChoice, Choices) % Choices)) return;
  }
}
}  // namespace

void LockingOptionsCommand() {
  if (!MayRead(Right::Schedules)) return;
  const bool mayChange = MayChange(Right::Schedules);
  if (SqlErrorList e; mayChange && !SqlSucceeded(SqlStartTransaction(e))) return DisplaySqlError("", e);
  if (const std::optional<ScheduleLock> lock = IsScheduleLocked(mayChange)) ScheduleLockingOptions(*lock);
  ReleaseRows();
}
