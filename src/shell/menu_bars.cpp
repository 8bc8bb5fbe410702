// Which menus a module has, and how a menu entry leads to its command.
#include <algorithm>
#include <initializer_list>
#include <string>

#include "discipline/discipline_records.h"
#include "platform/alerts.h"
#include "platform/main_window.h"
#include "platform/progress.h"
#include "platform/text.h"
#include "session/login.h"
#include "session/save_preferences.h"
#include "session/session.h"
#include "session/student_index.h"
#include "shell/commands.h"
#include "shell/shell.h"

namespace {
struct Bar {
  Module module;
  int state;
  std::initializer_list<const CommandMenu*> menus;
};
constexpr int everyState = 0;
const Bar bars[] = {
    {Module::Start, everyState, {&StartFileMenu, &DesignFormsMenu}},
    {Module::Office,
     everyState,
     {&StudentMenu, &AttendanceReportsMenu, &DayMenu, &StaffMenu, &ContactsMenu, &ActivitiesMenu, &ExportsMenu}},
    {Module::Scheduling,
     everyState,
     {&DevelopMenu, &SchedulesMenu, &CourseMenu, &UtilizationMenu, &StudyMenu, &PrerequisitesMenu}},
    {Module::Grades, everyState, {&GradeEntryMenu, &GradeReportsMenu, &GradeUtilitiesMenu, &TranscriptsMenu}},
    {Module::PeriodAttendance, everyState, {&PeriodAttendanceMenu, &PeriodAttendanceReportsMenu}},
    {Module::StateReporting,
     Minnesota,
     {&MarssMenu, &MarssFilesMenu, &StarMenu, &GradStandardsMenu, &McccMenu, &EarlyEducationMenu}},
    {Module::StateReporting,
     SouthDakota,
     {&SouthDakotaSetUpMenu, &SouthDakotaAttendanceMenu, &SouthDakotaMenu, &SouthDakotaFilesMenu}},
    {Module::StateReporting, Iowa, {&IowaMenu}},
    {Module::StateReporting, Wisconsin, {&WisconsinMenu}},
    {Module::StateReporting, Nebraska, {&NebraskaMenu}},
    {Module::Discipline, everyState, {&DisciplineMenu, &DisciplineReportsMenu}},
    {Module::FoodService, everyState, {&LunchMenu, &LunchReportsMenu, &PaymentMenu}},
    {Module::StandardsAndBenchmarks, everyState, {&StandardsMenu, &StandardsResultsMenu, &StandardsReportsMenu}},
};

struct Button {
  Module module;
  const char* text;
};
constexpr Button buttons[] = {
    // the command of the first is 111
    {Module::Office, "Attendance"},
    {Module::Scheduling, "Scheduling"},
    {Module::Grades, "Grades"},
    {Module::PeriodAttendance, "Period Attendance"},
    {Module::StateReporting, "State Reporting"},
    {Module::StandardsAndBenchmarks, "Standards and Benchmarks"},
    {Module::Discipline, "Discipline"},
    {Module::FoodService, "Food Service"},
};
constexpr int firstButton = 111;

int commandOf(Module module) {  // 0: it has no button
  const auto* button = std::ranges::find(buttons, module, &Button::module);
  return button == std::end(buttons) ? 0 : firstButton + static_cast<int>(button - buttons);
}

bool isShown(const CommandMenu& menu) { return &menu != &PaymentMenu || PaymentServiceInUse; }

struct Found {
  const CommandMenu* menu = nullptr;
  const Command* command = nullptr;
};
// Searches all menus, even those that are not shown: windows post commands of other modules.
Found find(int id) {
  for (const auto& [module, menu] : MenusOfState(StateSelector))
    for (const Command& command : menu->commands)
      if (command.id == id && id != Line.id) return {menu, &command};
  return {};
}

void add(const CommandMenu& menu) {
  for (const Command& c : menu.commands) {
    if (c.shown && !c.shown()) continue;
    const std::string text =
        (c.text.find("%02d") != c.text.npos)
            ? Fmt(std::string(c.text).c_str(), CurrentSchoolYear % 100, (CurrentSchoolYear + 1) % 100)
            : std::string(c.text);
    Main_AddCommand(menu.title, text, c.id, c.key);
  }
}

bool endsSession(const Command& command) {
  return &command.run == &Run<ExitCommand> || &command.run == &Run<SwitchDatabasesCommand>;
}

bool isOpen(Login needed) {
  if (needed == Login::OneSchool) return Login_IsOneSchool();
  return needed == Login::Any || (needed == Login::District) == Login_IsDistrictLevel();
}
}  // namespace

std::vector<ModuleMenu> MenusOfState(int state) {
  std::vector<ModuleMenu> menus{{Module::Office, &FileMenu}, {Module::Office, &EditMenu}, {Module::Office, &HelpMenu}};
  for (const Bar& bar : bars)
    if (bar.state == everyState || bar.state == state)
      for (const CommandMenu* menu : bar.menus) menus.push_back({bar.module, menu});
  return menus;
}

void AddModuleButtons() {
  int command = firstButton;
  for (const Button& button : buttons) Main_AddButton(button.text, command++);
}

Module OpenModule = Module::Start;

void SwitchModuleMenuBar(Module module) {
  OpenModule = module;
  Main_ClearMenus();
  if (module != Module::Start) {
    add(FileMenu);
    add(EditMenu);
  }
  for (const Bar& bar : bars)
    if (bar.module == module && (bar.state == everyState || bar.state == StateSelector))
      for (const CommandMenu* menu : bar.menus)
        if (isShown(*menu)) add(*menu);
  add(HelpMenu);
  const int command = commandOf(module);
  Main_PressButton(command);
  Main_SetTitle(Fmt("QEL %s %02d-%02d", command ? buttons[command - firstButton].text : "Form Designer",
                    CurrentSchoolYear % 100, (CurrentSchoolYear + 1) % 100));
  Main_Redraw();
}

bool CommandAllowed(int id) {
  if (id >= firstButton && id < firstButton + static_cast<int>(std::size(buttons)))
    return !SessionOpeningFlag && !CommandRunningFlag;
  const auto [menu, command] = find(id);
  if (!command || id == Line.id) return false;
  if (endsSession(*command)) return true;
  return !SessionOpeningFlag && !CommandRunningFlag && menu->limits.hold() && command->limits.hold() &&
         isOpen(command->login);
}

void DoMenuCommand(int id) {
  if (!CommandAllowed(id)) return Sound_Beep();
  if (id == commandOf(Module::Discipline) && Login_IsDistrictLevel()) {
    Main_PressButton(commandOf(OpenModule));
    return WarningBox(DisciplineNeedsBuilding);
  }
  if (id >= firstButton && id < firstButton + static_cast<int>(std::size(buttons)))
    return SwitchModuleMenuBar(buttons[id - firstButton].module);
  const WaitCursor busy;
  const Command& command = *find(id).command;
  if (!endsSession(command) && !RefreshMemoryList()) return;  // other users add and delete students, too
  if (command.window) {
    command.run(command.id);
  } else {
    const CommandRunning running;
    command.run(command.id);
  }
  SavePreferences();
}
