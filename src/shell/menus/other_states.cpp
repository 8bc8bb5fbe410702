// State reporting of Iowa, South Dakota, Wisconsin and Nebraska.
#include "shell/commands.h"

namespace {
using enum Right;

constexpr Command iowa[] = {
    {6501, "Edit Student Data"},
    Line,
    {6503, "Import Enrollment History from Prior Year", nullptr, Changes(StateReporting)},
    {6504, "Assign Seniors a Diploma Category", nullptr, Changes(StateReporting)},
    {6505, "Drop a Grade", nullptr, Changes(StateReporting)},
    Line,
    {6507, "Print Student Enrollment Preview"},
    {6508, "Print Course SCED codes"},
    Line,
    {6510, "Create file for Dept of Education"},
    Line,
    {6512, "Export Student ID file for IDE"},
    {6513, "Import Student IDs from IDE file", nullptr, Changes(StateReporting)},
    {6514, "Create file for Iowa Testing Bar Code Input"},
    {6515, "Combine Building Bar Code Files"},
};
constexpr Command southDakota[] = {
    {7901, "Set-up Student Data", nullptr, Changes(StateReporting)}, Line, {7907, "Edit School Data"},
    {7908, "Edit Student Data", nullptr, {}, Login::Any, true},      Line, {7910, "Print SD SIMS Data"},
};
constexpr Command southDakotaAttendance[] = {
    {7903, "Fall", nullptr, Changes(StateReporting)},
    {7904, "December", nullptr, Changes(StateReporting)},
    {7905, "Spring", nullptr, Changes(StateReporting)},
};
constexpr Command southDakotaFiles[] = {{8001, "Fall Files"}, {8002, "December Files"}, {8003, "Spring Files"}};
constexpr Command wisconsin[] = {
    {21001, "Export WSN Student Load File - SSL"},
    {21002, "Import WSN ID File - SST", nullptr, Changes(StateReporting)},
    Line,
    {21004, "Export WSN Exit / Update File - EUT"},
    Line,
    {21006, "Export ISES Student Load File - Count Date - ISL"},
    {21007, "Export ISES Student Load File - Year End - ISL"},
    Line,
    {21009, "Export ISES Discipline Load File - IDL"},
    Line,
    {21011, "Export ISES October 1 Child Count File - OCL"},
    Line,
    {21013, "Export ISES CWCS - Course and Teacher File - WCL"},
    {21014, "Export ISES CWCS - Student File - WSL"},
    Line,
    {21016, "Initialize Race", nullptr, Changes(StateReporting)},
};
constexpr Command nebraska[] = {{21502, "Export Files"}};
}  // namespace

const CommandMenu IowaMenu{"SRI", iowa, Reads(StateReporting)},
    SouthDakotaMenu{"Data", southDakota, Reads(StateReporting)},
    SouthDakotaAttendanceMenu{"Data|Calculate Attendance", southDakotaAttendance, Reads(StateReporting)},
    SouthDakotaFilesMenu{"Capture", southDakotaFiles, Reads(StateReporting)},
    WisconsinMenu{"WSN / ISES", wisconsin, Reads(StateReporting)},
    NebraskaMenu{"NSSRS", nebraska, Reads(StateReporting)};
