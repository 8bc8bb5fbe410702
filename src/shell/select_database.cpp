#include "shell/select_database.h"

#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/preferences.h"

bool SelectDatabaseDialog(SqlConnectionParams& login) {
  constexpr ItemId databases = 2601, another = 1061;
  const DlgScope dialog(602);
  RowList<SqlConnectionParams> list(
      databases,
      {{"Data source", 0, Align::Left, [](const auto& l) { return l.dataSourceName.str(); }},
       {"User", 16, Align::Left, [](const auto& l) { return l.userName.str(); }}},
      {databases, OK});
  const SqlConnectionParams& inUse = SqlDefaultConnection.login;  // also leads to its other buildings
  std::vector saved{inUse};
  for (const auto& l : Preferences.SavedSqlLogins)
    if (!l.dataSourceName.empty() && l.dataSourceName != inUse.dataSourceName) saved.push_back(l);
  list.Show(saved);
  List_SelectRow(list, 0);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(OK, list.Selected() != nullptr);
    switch (Dlg_Modal()) {
      case OK:
        if (!list.Selected()) break;
        login = *list.Selected();
        return true;
      case another: login = {}; return true;
      case Cancel: return false;
    }
  }
}
