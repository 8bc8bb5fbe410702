// State reporting of Iowa, South Dakota, Wisconsin and Nebraska.
#include "platform/alerts.h"
#include "shell/commands.h"
#include "state/iowa/iowa_commands.h"
#include "state/nebraska/files/nssrs_export.h"
#include "state/school_data/state_school_data.h"
#include "state/south_dakota/south_dakota_commands.h"
#include "state/wisconsin/wisconsin_commands.h"

namespace {
using enum Right;

template <auto F, auto Argument>
void RunWith(std::int16_t) {
  F(Argument);
}

void pointToStudentData() {
  WarningBox("This data is now editable on the Edit Student Data screen in the State Reporting tab.");
}
void pointToCourseList() { WarningBox("Please use Scheduling - Course - Course Data List - expanded."); }

constexpr Command iowa[] = {
    {6501, "Edit Student Data", Run<pointToStudentData>},
    Line,
    {6503, "Import Enrollment History from Prior Year", Run<ImportEnrollmentHistoryPriorYear>, Changes(StateReporting)},
    {6504, "Assign Seniors a Diploma Category", Run<AssignSeniorsDiplomaCategory_IA>, Changes(StateReporting)},
    {6505, "Drop a Grade", Run<DropAGradeCommand_IA>, Changes(StateReporting)},
    Line,
    {6507, "Print Student Enrollment Preview", Run<RunEnrollmentPreview_IA>},
    {6508, "Print Course SCED codes", Run<pointToCourseList>},
    Line,
    {6510, "Create file for Dept of Education", Run<CreateDeptOfEducationFile_IA>},
    Line,
    {6512, "Export Student ID file for IDE", Run<ExportStudentIDFileCommand_IA>},
    {6513, "Import Student IDs from IDE file", Run<ImportStudentIDs_IA>, Changes(StateReporting)},
    {6514, "Create file for Iowa Testing Bar Code Input", Run<CreateIowaTestingBarCodeFile>},
    {6515, "Combine Building Bar Code Files", Run<CombineBarCodeFiles_IA>},
};
constexpr Command southDakotaSetUp[] = {
    {7901, "Set-up Student Data", Run<SetupSIMSStudentData_SD>, Changes(StateReporting)},
};
constexpr Command southDakota[] = {
    Line,
    {7907, "Edit School Data", Run<SIMSEditSchoolDataDialog_SD>, {}, Login::OneSchool},
    {7908, "Edit Student Data", Run<OpenSIMSStudentWindow_SD>, {}, Login::Any, true},
    Line,
    {7910, "Print SD SIMS Data", Run<PrintSIMSDataCommand_SD>},
};
constexpr Command southDakotaAttendance[] = {
    {7903, "Fall", RunWith<SIMSCalcAttendance_SD, Capture::Fall>, Changes(StateReporting)},
    {7904, "December", RunWith<SIMSCalcAttendance_SD, Capture::December>, Changes(StateReporting)},
    {7905, "Spring", RunWith<SIMSCalcAttendance_SD, Capture::Spring>, Changes(StateReporting)},
};
constexpr Command southDakotaFiles[] = {
    {8001, "Fall Files", RunWith<CreateSIMSFiles_SD, Capture::Fall>, {}, Login::OneSchool},
    {8002, "December Files", RunWith<CreateSIMSFiles_SD, Capture::December>, {}, Login::OneSchool},
    {8003, "Spring Files", RunWith<CreateSIMSFiles_SD, Capture::Spring>, {}, Login::OneSchool}};
constexpr Command wisconsin[] = {
    {21001, "Export WSN Student Load File - SSL", Run<ExportWSNStudentLoadFile_WI>},
    {21002, "Import WSN ID File - SST", Run<ImportWSNIDs_WI>, Changes(StateReporting)},
    Line,
    {21004, "Export WSN Exit / Update File - EUT", Run<ExportWSNExitUpdateFile_WI>},
    Line,
    {21006, "Export ISES Student Load File - Count Date - ISL",
     RunWith<ExportISESStudentLoadFile_WI, IsesCollection::CountDate>},
    {21007, "Export ISES Student Load File - Year End - ISL",
     RunWith<ExportISESStudentLoadFile_WI, IsesCollection::YearEnd>},
    Line,
    {21009, "Export ISES Discipline Load File - IDL", Run<ExportISESDisciplineFile_WI>},
    Line,
    {21011, "Export ISES October 1 Child Count File - OCL", Run<ExportChildCountFile_WI>},
    Line,
    {21013, "Export ISES CWCS - Course and Teacher File - WCL", Run<ExportCWCSCourseFileCommand_WI>},
    {21014, "Export ISES CWCS - Student File - WSL", Run<ExportCWCSStudentFileCommand_WI>, Reads(Grades)},
    Line,
    {21016, "Initialize Race", Run<InitializeRaceCommand_WI>, Changes(StateReporting)},
};
constexpr Command nebraska[] = {{21502, "Export Files", Run<RunNSSRSExportCommand_NE>}};
}  // namespace

const CommandMenu IowaMenu{"SRI", iowa, Reads(StateReporting)},
    SouthDakotaSetUpMenu{"Data", southDakotaSetUp, Reads(StateReporting)},  // the submenu is below it
    SouthDakotaAttendanceMenu{"Data|Calculate Attendance", southDakotaAttendance, Reads(StateReporting)},
    SouthDakotaMenu{"Data", southDakota, Reads(StateReporting)},
    SouthDakotaFilesMenu{"Capture", southDakotaFiles, Reads(StateReporting)},
    WisconsinMenu{"WSN / ISES", wisconsin, Reads(StateReporting)},
    NebraskaMenu{"NSSRS", nebraska, Reads(StateReporting)};
