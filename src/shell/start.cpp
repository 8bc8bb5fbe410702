// Start, main loop and end of the program.
#include "attendance/periods/posting/drop_folder.h"
#include "office/contacts/edit_contacts_window.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/main_window.h"
#include "platform/program_end.h"
#include "platform/progress.h"
#include "session/built_in_menus.h"
#include "session/login.h"
#include "session/preferences.h"
#include "session/record_holder.h"
#include "session/session.h"
#include "session/sql_login.h"
#include "session/student_index.h"
#include "shell/main_lines.h"
#include "shell/open_session.h"
#include "shell/select_database.h"
#include "shell/shell.h"
#include "students/records/student_records.h"

namespace {
constexpr int closeBox = 0;

void idle() {
  if (QuitFlag)
    Main_Post(closeBox);
  else
    ClassroomDropFolderPoll();
  Main_Redraw();  // at midnight the date changes
}
}  // namespace

bool ShellStart(const StartOptions& options) {
  sqlHolderOf = HolderOf;
  sqlWhoHasOneOpen = WhoHasOneOpen;
  if (!LoadDistrictSettings(options.settings)) return false;
  OpenPreferences();
  BuildPopupMenus();
  Main_Create("QEL", DrawMainLines);
  Main_SetAllowed(CommandAllowed);
  SwitchModuleMenuBar(Module::Start);
  const WaitCursor busy;
  if (!OpenSession(options.login)) return false;
  if (AdministrationModules) AddModuleButtons();
  Main_Redraw();
  return true;
}

void ShellRunMainLoop() {
  while (!QuitFlag) {
    FollowSchoolCalendar();
    if (const int command = Main_NextCommand(idle); command == closeBox)
      QuitFlag = true;
    else
      DoMenuCommand(command);
  }
}

void ShellQuit() {
  CloseSession();
  ClosePreferences();
  Program_End();
}

void ExitCommand() { QuitFlag = true; }

void SwitchDatabasesCommand() {
  SqlConnectionParams login;
  if (!SelectDatabaseDialog(login)) return;
  const bool isNew = login.dataSourceName.empty();
  std::optional<std::int16_t> building;
  if (!isNew && !(building = ChooseBuilding())) return;  // before anything is closed: Cancel leaves all as it was
  const SqlConnectionParams former = SqlDefaultConnection.login;
  const auto [formerBuilding, formerLogins] = std::pair(Preferences.LastBuilding, Preferences.SavedSqlLogins);
  if (!isNew && login.dataSourceName != former.dataSourceName) SavedSqlLogin_MoveToFront(login);
  CloseSession();
  EditContactsWindow_ResetPosition();
  SwitchModuleMenuBar(Module::Start);
  if (!OpenSession(login, isNew ? WithoutLogin::Ask : WithoutLogin::TakeTheLast, building)) {
    Preferences.SavedSqlLogins = formerLogins;  // back to the former database, where the user has to log in again
    if (QuitFlag || !OpenSession(former, WithoutLogin::TakeTheLast, formerBuilding)) QuitFlag = true;
  }
  Main_Redraw();
}

void RefreshMemoryListCommand() {
  if (!RefreshMemoryList()) QuitFlag = true;
}

void AboutCommand() {
  constexpr ItemId version = 2502, copyright = 2503;
  const DlgScope dialog(603);
  DlgItem_SetText(version, ProgramVersionText() + " (" QEL_RELEASE ")");
  DlgItem_SetText(copyright, Fmt("Copyright %d QEL", Date_SecondsToRecord(Date_Today()).year));
  Win_Show(dialog);
  for (;;)
    if (const ItemId hit = Dlg_Modal(); hit == OK || hit == Cancel) return;
}
