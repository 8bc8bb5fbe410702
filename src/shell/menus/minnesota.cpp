// State reporting of Minnesota.
#include "shell/commands.h"
#include "staff/star/assignments_window.h"
#include "staff/star/staff_windows.h"
#include "state/minnesota/school_data/marss_school_data.h"

namespace {
using enum Right;

constexpr Command marss[] = {
    {3501, "Calculate Attendance", nullptr, Changes(StateReporting)},
    Line,
    {3503, "Edit School Data", Run<MarssSchoolDataDialog>},
    {3504, "Edit Student Data", nullptr, {}, Login::Any, true},
    Line,
    {3506, "MARSS Data Lists"},
    {3507, "Print MARSS Data"},
    Line,
    {3509, "Print Notification of Change in Enrollment"},
    Line,
    {3511, "Update Status from Last EOY", nullptr, Changes(StateReporting)},
};
constexpr Command marssFiles[] = {
    {3601, "Fall Files"},          {3602, "End Of Year Files"}, Line, {3604, "Carl Perkins Program/Course Codes"},
    {3605, "Carl Perkins Report"}, {3606, "Carl Perkins File"}, Line, {3608, "Combine Output Files"},
};
constexpr Command star[] = {
    {5401, "Licensed Staff", Run<OpenLicensedStaffWindow>},
    {5402, "Staff Assignments", Run<OpenStaffAssignmentsWindow>},
    {5403, "Nonlicensed Staff", Run<OpenNonlicensedStaffWindow>},
    Line,
    {5405, "Assignment Codes"},
    {5406, "Import Course Data", nullptr, Changes(StateReporting)},
    Line,
    {5408, "Validate Data"},
    {5409, "Capture Files"},
    {5410, "Combine Output Files"},
    Line,
    {5412, "Print Data"},
};
constexpr Command gradStandards[] = {
    {7701, "Edit BST and GRAD Test Results", nullptr, {}, Login::Any, true},
    {7702, "Edit High Standards", nullptr, {}, Login::Any, true},
    {7703, "Edit MCA Test Results", nullptr, {}, Login::Any, true},
    Line,
    {7705, "Courses and Standards"},
    {7706, "Required Standards"},
    Line,
    {7708, "Not-Passed Standards Report"},
    {7709, "Basic Standards General Report"},
    {7710, "Basic Standards Summary Report"},
    Line,
    {7712, "High Standards Progress Report"},
    {7713, "High Standards Summary Report"},
    {7714, "High Standards Totals By Student"},
    {7715, "High Standards Results Distribution"},
    {7716, "Required Standards Overview"},
    Line,
    {7718, "MCA General Report"},
    Line,
    {7720, "Import BST and GRAD Test Results"},
    {7721, "Import Grad Standards from 2nd QEL building", nullptr, Changes(StateReporting)},
    {7722, "Import Grad Standards T Files"},
    {7723, "Import MCA Results"},
    Line,
    {7725, "Capture Basic Standards"},
    Line,
    {7727, "Export Grad Standard T Files"},
};
constexpr Command mccc[] = {
    {4301, "MCCC - Course Index File"},
    {4302, "MCCC - Staff File"},
    {4303, "MCCC - Student File"},
};
constexpr Command earlyEducation[] = {{7501, "Early Education Student File"}};
}  // namespace

const CommandMenu MarssMenu{"Data", marss, Reads(StateReporting)},
    MarssFilesMenu{"Capture", marssFiles, Reads(StateReporting)}, StarMenu{"STAR", star, Reads(StateReporting)},
    GradStandardsMenu{"Grad Standards", gradStandards, Reads(StateReporting)},
    McccMenu{"MCCC", mccc, Reads(StateReporting)},
    EarlyEducationMenu{"Early Education", earlyEducation, Reads(StateReporting)};
