#pragma once
// Window: the program around its modules: start and end, the main window, menus and the commands in them.
#include <cstdint>
#include <filesystem>

#include "sql/connection.h"

struct StartOptions {
  std::filesystem::path settings;  // the folder of District.ini
  SqlConnectionParams login;       // empty: the one used last
};
bool ShellStart(const StartOptions&);  // false: the user has been told why, or has canceled
void ShellRunMainLoop();
void ShellQuit();

enum class Module : std::uint8_t {
  Office = 1,
  Scheduling,
  Grades,
  PeriodAttendance,
  StateReporting,
  Health,
  Discipline,
  FoodService,
  StandardsAndBenchmarks,
  Start
};
extern Module OpenModule;
void SwitchModuleMenuBar(Module);
void AddModuleButtons();

bool CommandAllowed(int id);  // the user's rights, the login and the state of the program allow it
void DoMenuCommand(int id);   // every command goes through here; one that is not allowed only beeps

void SwitchDatabasesCommand();
void ExitCommand();
void RefreshMemoryListCommand();
void AboutCommand();
void PreferencesCommand();
void SoftwareUpdateCheck();
void AdministratorOptionsCommand();
void UserPrivilegesCommand();
void WhoAmICommand();
