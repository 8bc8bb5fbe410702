// The menus that every module has, and those of the start window.
#include "foodservice/eligibility/sensitive_data_window.h"
#include "forms/report_cards/report_card_designer.h"
#include "forms/standards_cards/standards_card_designer.h"
#include "forms/student_info/stu_info_designer.h"
#include "office/custom/custom_data_window.h"
#include "office/custom/define_custom_fields.h"
#include "office/maintenance/delete_student.h"
#include "office/maintenance/mass_change_dialog.h"
#include "office/maintenance/renumber_students.h"
#include "office/student_data/student_window.h"
#include "session/current_sql_locks.h"
#include "session/session.h"
#include "shell/commands.h"
#include "shell/shell.h"
#include "state/school_data/state_school_data.h"

namespace {
using enum Right;

constexpr Command Switch{201, "Switch Databases", Run<SwitchDatabasesCommand>, {}, Login::Any, true};
constexpr Command Exit{209, "Exit", Run<ExitCommand>, {}, Login::Any, true, nullptr, "Ctrl+Q"};
constexpr Command WhoAmI{207, "Who Am I", Run<WhoAmICommand>};

constexpr Command startFile[] = {Switch, WhoAmI, Line, Exit};
constexpr Command file[] = {
    Switch,
    {202, "Current SQL Locks", Run<CurrentSqlLocksCommand>},
    Line,
    {203, "Preferences", Run<PreferencesCommand>},
    {204, "Define Custom Fields", Run<DefineCustomFieldsCommand>, {}, Login::Building},
    {205, "Administrator Options", Run<AdministratorOptionsCommand>},
    {206, "User Privileges", Run<UserPrivilegesCommand>},
    WhoAmI,
    Line,
    Exit,
};
template <StudentWindow kind>
void editStudents(std::int16_t) {
  EditStudentData_Open(kind);
}
constexpr Command edit[] = {
    {309, "Enter Student Data", editStudents<StudentWindow::Enter>, Reads(StudentGeneralData), Login::Any, true},
    {310, "Edit Student Data", editStudents<StudentWindow::Edit>, Reads(StudentGeneralData), Login::Any, true},
    {311, "Edit Student Custom Data", Run<EditStudentCustomDataCommand>, Reads(StudentGeneralData), Login::Building,
     true},
    {312, "Edit Student Sensitive Data", Run<SensitiveDataWin_Open>, Reads(Sensitive), Login::Any, true},
    Line,
    {314, "Delete A Student", Run<DeleteStudentCommand>, Changes(StudentGeneralData)},
    {315, "Renumber Students", Run<RenumberStudentsCommand>, Changes(StudentGeneralData)},
    {316, "Mass Change Fields", Run<MassChangeFieldsCommand>, Changes(StudentGeneralData)},
    {317, "Refresh Memory List", Run<RefreshMemoryListCommand>},
    {.id = 318, .text = "Edit School Data", .run = Run<EditSchoolDataCommand>, .shown = HasSchoolDataInEditMenu},
};
constexpr Command help[] = {{22101, "About", Run<AboutCommand>}};
constexpr Command designForms[] = {
    {22001, "Student Information Forms", Run<DesignStudentInfoForms>, Changes(Attendance)},
    {22002, "Report Cards", Run<RunDesignReportCardForms>, Changes(Grades), Login::Building},
    {22003, "Standards and Benchmarks Report Cards", Run<DesignSBReportCardsCommand>, Changes(StandardsAndBenchmarks),
     Login::Building},
};
}  // namespace

const CommandMenu FileMenu{"&File", file}, StartFileMenu{"&File", startFile}, EditMenu{"&Edit", edit},
    HelpMenu{"&Help", help}, DesignFormsMenu{"Design Forms", designForms};
