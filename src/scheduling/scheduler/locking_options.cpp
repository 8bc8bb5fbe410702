#include "scheduling/scheduler/locking_options.h"

#include "platform/dialogs.h"
#include "scheduling/schedule_slots.h"
#include "session/draft.h"
#include "session/login_dialogs.h"

namespace {
constexpr ItemId firstChoice = 2401, readOnlyMark = 2702;
constexpr int Choices = 5;  // the locks in the order of their values; the last one is no lock

bool SetScheduleLock(ScheduleLock lock) {
  SqlErrorList e;
  return SqlSucceededOrTold(SqlSetLockValue_LockTables(e, static_cast<std::int16_t>(lock), names::Lock_Schedule), e,
                            "Error writing the schedule lock.");
}

void ScheduleLockingOptions(Draft<ScheduleLock>& lock) {
  const DlgScope dialog(112);
  lock.showAccess(readOnlyMark);
  const auto show = [&] {
    Radio_Check(firstChoice, lock.now == ScheduleLock::None ? Choices : static_cast<int>(lock.now));
  };
  show();
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != Cancel;) {
    if (hit != OK) continue;
    if (!lock.take()) {
      show();
      continue;
    }
    if (!AskAdministratorPassword()) continue;
    lock.now = static_cast<ScheduleLock>(Radio_Get(firstChoice, Choices) % Choices);
    if (lock.save()) return;
    show();
  }
}
}  // namespace

void LockingOptionsCommand() {
  if (!MayRead(Right::Schedules)) return;
  Draft<ScheduleLock> lock({.what = "the locking options",
                            .right = Right::Schedules,
                            .tables = {&names::Lock_Schedule},
                            .read = [](bool) { return IsScheduleLocked(); },
                            .write = [](auto& edited, auto&) { return SetScheduleLock(edited); }});
  if (lock.openToChange()) ScheduleLockingOptions(lock);
}
