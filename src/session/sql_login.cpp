#include "session/sql_login.h"

#include <algorithm>
#include <map>
#include <string>

#include "platform/alerts.h"
#include "platform/desktop.h"
#include "platform/dialogs.h"
#include "session/preferences.h"

namespace {
constexpr ItemId source = 1101, user = 1102, password = 1103, savePassword = 1001, promptText = 2501;

std::string keyOf(const SqlConnectionParams& login) {
  return "sql/" + login.dataSourceName.str() + "/" + login.userName.str();
}

// Another building's login is remembered by the prompt that asked for it, until the program ends.
std::map<std::string, SqlConnectionParams, std::less<>>& ofThisRun() {
  static std::map<std::string, SqlConnectionParams, std::less<>> logins;
  return logins;
}

SqlConnectionParams savedLogin(const Connection& connection, std::string_view prompt) {
  if (&connection != &SqlDefaultConnection) {
    const auto found = ofThisRun().find(prompt);
    return found == ofThisRun().end() ? SqlConnectionParams{} : found->second;
  }
  SqlConnectionParams login = Preferences.SavedSqlLogins[0];
  if (!login.dataSourceName.empty() && login.password.empty()) login.password = Keyring_Read(keyOf(login)).value_or("");
  return login;
}

bool connects(const SqlConnectionParams& login, bool showMessages, Connection& connection) {
  SqlErrorList e;
  return SqlSucceeded(SqlConnectToServer(login, e, showMessages, connection));
}
}  // namespace

void SavedSqlLogin_MoveToFront(const SqlConnectionParams& login) {
  auto& saved = Preferences.SavedSqlLogins;
  auto same = std::ranges::find_if(saved, [&](const auto& l) { return l.dataSourceName == login.dataSourceName; });
  const bool isNew = same == saved.end();
  if (isNew) same = saved.end() - 1;
  std::rotate(saved.begin(), same, same + 1);
  if (isNew || !login.userName.empty()) saved[0] = login;
}

bool SqlServerLoginDialog(bool trySaved, bool save, Connection& connection, std::string_view prompt) {
  SqlConnectionParams login = savedLogin(connection, prompt);
  const bool keep = save && &connection == &SqlDefaultConnection;
  if (trySaved && !login.dataSourceName.empty() && connects(login, !login.password.empty(), connection)) {
    if (keep) SavedSqlLogin_MoveToFront(login);
    return true;
  }

  const DlgScope dialog(542);
  DlgItem_SetText(promptText, prompt);
  for (const ItemId item : {source, user}) DlgItem_LimitText(item, SqlConnectionParams::Name::Max);
  const SqlConnectionParams& shown = login.dataSourceName.empty() ? SqlDefaultConnection.login : login;
  DlgItem_SetText(source, shown.dataSourceName);
  DlgItem_SetText(user, shown.userName);
  if (trySaved) DlgItem_SetText(password, login.password);  // the server may be back: OK tries it again
  DlgItem_Show(savePassword, keep);
  DlgItem_SetCheck(savePassword, keep && !login.password.empty());
  DlgItem_SelectText(shown.dataSourceName.empty() ? source : password);
  Win_Show(dialog);
  for (;;) switch (Dlg_Modal()) {
      case OK:
        login = {DlgItem_GetText(source), DlgItem_GetText(user), DlgItem_GetText(password)};
        if (!connects(login, true, connection)) {
          DlgItem_SelectText(password);
          break;
        }
        if (keep) {
          SavedSqlLogin_MoveToFront(login);
          const bool wanted = DlgItem_GetCheck(savePassword);
          if (!Keyring_Write(keyOf(login), wanted ? login.password : "") && wanted)
            WarningBox(
                "The password was not saved, because this desktop has no keyring to keep it in.\n\nYou will be asked "
                "for it the next time.");
        }
        if (&connection != &SqlDefaultConnection) ofThisRun()[std::string(prompt)] = login;
        return true;
      case Cancel: return false;
    }
}

bool SqlConnectAgain(Connection& connection) { return connects(SqlDefaultConnection.login, true, connection); }
void SqlCloseConnection(Connection& connection) { SqlDisconnectFromServer(connection); }
