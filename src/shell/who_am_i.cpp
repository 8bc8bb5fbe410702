// File > Who Am I: the user, the open building and the rights there. Messages about a missing right lead here.
#include <iterator>

#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/session.h"
#include "shell/shell.h"

void WhoAmICommand() {
  constexpr ItemId user = 2501, building = 2502, rightsList = 2601;
  const DlgScope dialog(604);
  DlgItem_SetText(user, LoginUserName + (AdministratorLoggedIn ? " (administrator)" : ""));
  DlgItem_SetText(building, LoggedInPlaceText());
  RowList<NamedRight> rights(
      rightsList,
      {{"Right", 26, Align::Left, [](const NamedRight& right) { return right.name; }},
       {"Access", 0, Align::Left, [](const NamedRight& right) { return right.levelName(SessionPrivileges); }}});
  rights.Show({std::begin(NamedRights), std::end(NamedRights)});
  Win_Show(dialog);
  for (;;)
    if (const ItemId hit = Dlg_Modal(); hit == OK || hit == Cancel) return;
}
