#include "session/rights.h"

#include "platform/alerts.h"
#include "session/admin_info.h"

PrivilegeSet SessionPrivileges;
bool StateDataWritableFlag = false, ModuleEditAllowed = false;

namespace {
enum Level : std::uint8_t { MakeChanges = 1, ReadOnly = 2 };

std::uint8_t level(Right right) {
  constexpr std::uint8_t PrivilegeSet::*levels[] = {&PrivilegeSet::Attendance,
                                                    &PrivilegeSet::Schedules,
                                                    &PrivilegeSet::Grades,
                                                    &PrivilegeSet::PeriodAttendance,
                                                    &PrivilegeSet::Health,
                                                    &PrivilegeSet::Discipline,
                                                    &PrivilegeSet::StateReporting,
                                                    &PrivilegeSet::StudentGeneralData,
                                                    &PrivilegeSet::Lunch,
                                                    &PrivilegeSet::Activities,
                                                    &PrivilegeSet::Passwords,
                                                    &PrivilegeSet::Sensitive,
                                                    &PrivilegeSet::StandardsAndBenchmarks};
  return right == Right::None ? std::uint8_t{MakeChanges}
                              : SessionPrivileges.*levels[static_cast<std::size_t>(right) - 1];
}
}  // namespace

bool MayChange(Right right) { return level(right) == MakeChanges; }
bool MayRead(Right right) { return MayChange(right) || level(right) == ReadOnly; }

bool MayShowPasswords() {
  return AdministratorLoggedIn || MayRead(Right::Passwords) || CurrentAdminInfo->IsSecurityDisabled;
}

void Alert_ReadOnlyRights() { Alert_Warning(Alert::ReadOnlyRights); }
