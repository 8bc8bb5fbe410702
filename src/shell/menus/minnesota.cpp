// State reporting of Minnesota.
#include "shell/commands.h"
#include "staff/star/assignments_window.h"
#include "staff/star/staff_windows.h"
#include "state/minnesota/calculation/calculate_attendance.h"
#include "state/minnesota/capture/marss_capture.h"
#include "state/minnesota/change_notice/notice_dialog.h"
#include "state/minnesota/combine/combine_files.h"
#include "state/minnesota/course_codes/course_codes_window.h"
#include "state/minnesota/early_education/registration_file.h"
#include "state/minnesota/graduation/courses/course_standards_window.h"
#include "state/minnesota/graduation/files/standards_files.h"
#include "state/minnesota/graduation/imports/import_commands.h"
#include "state/minnesota/graduation/overview/overview_report.h"
#include "state/minnesota/graduation/progress/progress_report.h"
#include "state/minnesota/graduation/required/required_standards_window.h"
#include "state/minnesota/graduation/results/result_windows.h"
#include "state/minnesota/graduation/summaries/summary_reports.h"
#include "state/minnesota/graduation/test_reports/general_report.h"
#include "state/minnesota/graduation/test_reports/mca_report.h"
#include "state/minnesota/graduation/test_reports/not_passed_report.h"
#include "state/minnesota/graduation/test_reports/summary_report.h"
#include "state/minnesota/last_year/last_end_of_year.h"
#include "state/minnesota/lists/marss_lists.h"
#include "state/minnesota/mccc/mccc_commands.h"
#include "state/minnesota/perkins/perkins_commands.h"
#include "state/minnesota/print/print_marss_data.h"
#include "state/minnesota/school_data/marss_school_data.h"
#include "state/minnesota/star/star_commands.h"
#include "state/minnesota/student_data/marss_student_window.h"

namespace {
using enum Right;

constexpr Command marssData[] = {
    {3501, "Calculate Attendance", Run<CalcAttendanceMembershipDialog>, Changes(StateReporting)},
    Line,
    {3503, "Edit School Data", Run<MarssSchoolDataDialog>, {}, Login::OneSchool},
    {3504, "Edit Student Data", Run<MarssStudentWin_Open>, {}, Login::Any, true},
    Line,
    {3506, "MARSS Data Lists", Run<MarssDataListsCommand>},
    {3507, "Print MARSS Data", Run<PrintMarssDataCommand>},
    Line,
    {3509, "Print Notification of Change in Enrollment", Run<NotifyChangeCommand>},
    Line,
    {3511, "Update Status from Last EOY", Run<UpdateMarssStatusFromLastEoy>, Changes(StateReporting)},
};
constexpr Command marssFiles[] = {
    {3601, "Fall Files", Run<CaptureMarssFallFiles>},
    {3602, "End Of Year Files", Run<CaptureMarssEndOfYearFiles>},
    Line,
    {3604, "Carl Perkins Program/Course Codes", Run<PerkinsCodesDialog>, {}, Login::OneSchool},
    {3605, "Carl Perkins Report", Run<RunPerkinsReport>, {}, Login::OneSchool},
    {3606, "Carl Perkins File", Run<WritePerkinsFile>, {}, Login::OneSchool},
    Line,
    {3608, "Combine Output Files", Run<CombineOutputFiles>},
};
constexpr Command star[] = {
    {5401, "Licensed Staff", Run<OpenLicensedStaffWindow>},
    {5402, "Staff Assignments", Run<OpenStaffAssignmentsWindow>},
    {5403, "Nonlicensed Staff", Run<OpenNonlicensedStaffWindow>},
    Line,
    {5405, "Assignment Codes", Run<StarAssignCodesDialog>, {}, Login::OneSchool},
    {5406, "Import Course Data", Run<StarImportCourseDataCommand>, Changes(StateReporting), Login::OneSchool},
    Line,
    {5408, "Validate Data", Run<ValidateStarDataDialog>},
    {5409, "Capture Files", Run<CaptureStarFilesCommand>},
    {5410, "Combine Output Files", Run<CombineOutputFiles>},
    Line,
    {5412, "Print Data", Run<PrintStarDataCommand>},
};
constexpr Command gradStandards[] = {
    {7701, "Edit BST and GRAD Test Results", Run<BstGradResultsWin_Open>, {}, Login::Any, true},
    {7702, "Edit High Standards", Run<HighStandardsWin_Open>, {}, Login::Any, true},
    {7703, "Edit MCA Test Results", Run<McaResultsWin_Open>, {}, Login::Any, true},
    Line,
    {7705, "Courses and Standards", Run<CoursesStandardsWin_Open>, {}, Login::OneSchool},
    {7706, "Required Standards", Run<RequiredStandardsDialog>},
    Line,
    {7708, "Not-Passed Standards Report", Run<NotPassedStandardsReport>},
    {7709, "Basic Standards General Report", Run<BasicStandardsGeneralReport>},
    {7710, "Basic Standards Summary Report", Run<BasicStandardsSummaryReport>},
    Line,
    {7712, "High Standards Progress Report", Run<HighStandardsProgressReport>, {}, Login::OneSchool},
    {7713, "High Standards Summary Report", Run<HighStandardsSummaryReport>},
    {7714, "High Standards Totals By Student", Run<HighStandardsTotalsByStudent>},
    {7715, "High Standards Results Distribution", Run<HighStandardsResultsDistribution>},
    {7716, "Required Standards Overview", Run<RequiredStandardsOverview>, {}, Login::OneSchool},
    Line,
    {7718, "MCA General Report", Run<McaGeneralReport>},
    Line,
    {7720, "Import BST and GRAD Test Results", Run<ImportTestResultsRetired>},
    {7721, "Import Grad Standards from 2nd QEL building", Run<ImportGradStandardsFrom2ndBuilding>,
     Changes(StateReporting)},
    {7722, "Import Grad Standards T Files", Run<ImportGradStandardsTFiles>},
    {7723, "Import MCA Results", Run<ImportTestResultsRetired>},
    Line,
    {7725, "Capture Basic Standards", Run<CaptureBasicStandards>},
    Line,
    {7727, "Export Grad Standard T Files", Run<ExportGradStandardsTFiles>},
};
constexpr Command mccc[] = {
    {4301, "MCCC - Course Index File", Run<ExportMcccCourseFile>, {}, Login::OneSchool},
    {4302, "MCCC - Staff File", Run<ExportMcccStaffFile>, {}, Login::OneSchool},
    {4303, "MCCC - Student File", Run<ExportMcccStudentFile>, Reads(Grades), Login::OneSchool},
};
constexpr Command earlyEducation[] = {{7501, "Early Education Student File", Run<ExportEarlyEducationFile>}};
}  // namespace

const CommandMenu MarssMenu{"Data", marssData, Reads(StateReporting)},
    MarssFilesMenu{"Capture", marssFiles, Reads(StateReporting)}, StarMenu{"STAR", star, Reads(StateReporting)},
    GradStandardsMenu{"Grad Standards", gradStandards, Reads(StateReporting)},
    McccMenu{"MCCC", mccc, Reads(StateReporting)},
    EarlyEducationMenu{"Early Education", earlyEducation, Reads(StateReporting)};
