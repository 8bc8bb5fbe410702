#include "session/login_dialogs.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/admin_info.h"
#include "session/login.h"
#include "session/preferences.h"
#include "session/session.h"
#include "session/sql_login.h"
#include "session/users.h"

namespace {
int wrongAdministratorPasswords = 0;  // in a row, whichever commands asked

// A new district has none yet. Anyone who knows the SQL login may choose it.
std::optional<std::string> chooseAdministratorPassword() {
  Connection asked;
  if (!SqlServerLoginDialog(false, false, asked,
                            "This district has no administrator password yet. Log in to its SQL Server to choose one."))
    return {};
  const bool same = asked.login.dataSourceName == SqlDefaultConnection.login.dataSourceName;
  SqlCloseConnection(asked);
  if (!same) {
    WarningBox("That is not the database that is open.");
    return {};
  }
  auto password = PasswordEntryDialog("Choose an administrator password:", true);
  if (password && !SetAdministratorPassword(*password)) password.reset();
  return password;
}
}  // namespace

std::optional<std::string> PasswordEntryDialog(std::string_view prompt, bool twice) {
  constexpr ItemId promptText = 2501, first = 1101, second = 1102;
  const DlgScope dialog(217);
  DlgItem_SetText(promptText, prompt);
  DlgItem_Show(second, twice);
  Win_Show(dialog);
  for (;;) switch (Dlg_Modal()) {
      case OK: {
        std::string typed = DlgItem_GetText(first);
        if (!twice || DlgItem_GetText(second) == typed) {
          if (!typed.empty()) return typed;
          DlgItem_Refuse(first, "Enter a password.");
          break;
        }
        WarningBox("The two entries are not the same.");
        DlgItem_SelectText(second);
        break;
      }
      case Cancel: return {};
    }
}

bool AskAdministratorPassword() {
  if (AdministratorLoggedIn) return true;
  if (AdministratorPasswordMissing()) return chooseAdministratorPassword().has_value();
  if (QuitFlag) return false;  // the window that asks may still be open after the last try
  const auto typed = PasswordEntryDialog("Administrator password:");
  if (!typed) return false;
  if (CheckUserPassword(AdministratorName, *typed)) {
    wrongAdministratorPasswords = 0;
    return true;
  }
  Login_PauseAfterWrongPassword();
  if (++wrongAdministratorPasswords < PasswordTries) {
    WarningBox("Incorrect administrator's password.");
    return false;
  }
  WarningBox("Incorrect administrator's password.\n\nThat was the last try: the program will end.");
  QuitFlag = true;
  return false;
}

bool LoginUser() {
  if (LoginWithoutPassword()) return true;
  if (AdministratorPasswordMissing()) {
    const auto password = chooseAdministratorPassword();
    return password && LogIn(AdministratorName, *password);
  }

  constexpr ItemId user = 1101, password = 1102, save = 1001;
  const DlgScope dialog(600);
  Win_SetTitle(dialog, "Login - " + (Login_IsDistrictLevel() ? DistrictNameText : BuildingNameText));
  DlgItem_LimitText(user, decltype(UserPrivilegeRecord::UserName)::Max);
  DlgItem_SetText(user, Preferences.LastUserName);
  const bool maySave = AdminInfoOfBuilding(0)->IsAllowUsersToSavePassword;
  const std::string saved = maySave ? Login_SavedPassword(Preferences.LastUserName) : "";
  DlgItem_Show(save, maySave);
  DlgItem_SetCheck(save, !saved.empty());
  DlgItem_SetText(password, saved);
  DlgItem_SelectText(Preferences.LastUserName.empty() ? user : password);
  Win_Show(dialog);
  for (int tries = 0; tries < PasswordTries;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit != OK) continue;
    const std::string name = DlgItem_GetText(user), typed = DlgItem_GetText(password);
    if (LogIn(name, typed)) {
      if (maySave) Login_SavePassword(name, DlgItem_GetCheck(save) ? typed : "");
      return true;
    }
    ++tries;
    DlgItem_SelectText(password);
  }
  QuitFlag = true;
  return false;
}
