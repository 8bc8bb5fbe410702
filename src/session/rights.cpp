#include "session/rights.h"

#include "platform/alerts.h"
#include "session/admin_info.h"
#include "session/right_names.h"

PrivilegeSet SessionPrivileges;
bool StateDataWritableFlag = false, ModuleEditAllowed = false;

namespace {
RightLevel level(Right right) {
  if (right == Right::None) return RightLevel::MakeChanges;
  return static_cast<RightLevel>(SessionPrivileges.*NamedRights[static_cast<std::size_t>(right) - 1].level);
}
}  // namespace

bool MayChange(Right right) { return level(right) == RightLevel::MakeChanges; }
bool MayRead(Right right) { return MayChange(right) || level(right) == RightLevel::ReadOnly; }

bool MayShowPasswords() {
  return AdministratorLoggedIn || MayRead(Right::Passwords) || CurrentAdminInfo->IsSecurityDisabled;
}

void Alert_ReadOnlyRights() { Alert_Warning(Alert::ReadOnlyRights); }

bool MayChangePasswords() {
  return AdministratorLoggedIn || MayChange(Right::Passwords) || CurrentAdminInfo->IsSecurityDisabled;
}
