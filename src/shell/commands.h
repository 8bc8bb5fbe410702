#pragma once
// Window: the menus as tables, one row per command.
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "session/rights.h"

struct Limit {  // what the user must be allowed to do
  Right right = Right::None;
  bool change = false;
  bool holds() const { return change ? MayChange(right) : MayRead(right); }
};
constexpr Limit Reads(Right right) { return {right, false}; }
constexpr Limit Changes(Right right) { return {right, true}; }
struct Limits {
  constexpr Limits(Limit one = {}, Limit two = {}, Limit three = {}) : all{one, two, three} {}
  bool hold() const { return all[0].holds() && all[1].holds() && all[2].holds(); }
  Limit all[3];
};

// OneSchool: for commands that look up courses or teachers by the numbers stored with students. Unlike Building, it
// also allows a district without buildings.
enum class Login : std::uint8_t { Any, Building, OneSchool, District };

struct Command {
  std::int16_t id = 0;           // any number that no other command has
  std::string_view text;         // "-": a line; %02d: the two years of the open school year
  void (&run)(std::int16_t id);  // a reference: no row compiles without one
  Limits limits{};
  Login login = Login::Any;
  bool window = false;        // other commands may be chosen while its window is open
  bool (*shown)() = nullptr;  // none: always
  std::string_view key{};     // "Ctrl+Q"
};
inline void NoCommand(std::int16_t) {}
constexpr Command Line{0, "-", NoCommand};

struct CommandMenu {
  std::string_view title;  // "Data|Calculate Attendance" is a submenu
  std::span<const Command> commands;
  Limits limits{};  // for the whole menu
};

enum class Module : std::uint8_t;
struct ModuleMenu {
  Module module;
  const CommandMenu* menu;
};
std::vector<ModuleMenu> MenusOfState(int state);  // of all modules; File, Edit and Help only once, under Office

template <auto F, auto... Arguments>
void Run(std::int16_t) {
  F(Arguments...);
}

// In menus/, one file per module
extern const CommandMenu FileMenu, StartFileMenu, EditMenu, HelpMenu, DesignFormsMenu;
extern const CommandMenu StudentMenu, AttendanceReportsMenu, DayMenu, StaffMenu, ContactsMenu, ActivitiesMenu,
    ExportsMenu;
extern const CommandMenu DevelopMenu, SchedulesMenu, CourseMenu, UtilizationMenu, StudyMenu, PrerequisitesMenu;
extern const CommandMenu GradeEntryMenu, GradeReportsMenu, GradeUtilitiesMenu, TranscriptsMenu;
extern const CommandMenu PeriodAttendanceMenu, PeriodAttendanceReportsMenu;
extern const CommandMenu MarssMenu, MarssFilesMenu, StarMenu, GradStandardsMenu, McccMenu, EarlyEducationMenu;
extern const CommandMenu IowaMenu, SouthDakotaSetUpMenu, SouthDakotaAttendanceMenu, SouthDakotaMenu,
    SouthDakotaFilesMenu, WisconsinMenu, NebraskaMenu;
extern const CommandMenu StandardsMenu, StandardsResultsMenu, StandardsReportsMenu;
extern const CommandMenu DisciplineMenu, DisciplineReportsMenu;
extern const CommandMenu LunchMenu, LunchReportsMenu, PaymentMenu;
