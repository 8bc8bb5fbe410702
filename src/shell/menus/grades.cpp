// Grades, report cards and transcripts.
#include "exports/testing/aimsweb_export.h"
#include "exports/testing/class_roster.h"
#include "exports/testing/nwea_programs_export.h"
#include "forms/report_cards/report_card_designer.h"
#include "forms/report_cards/report_card_run.h"
#include "grades/comments/comments_window.h"
#include "grades/gpa/gpa_report.h"
#include "grades/gpa/show_gpa.h"
#include "grades/honor_roll/honor_roll_report.h"
#include "grades/list_entry/list_entry.h"
#include "grades/midterm/midterm_cards.h"
#include "grades/progress_reports/progress_reports.h"
#include "grades/rank/class_rank_report.h"
#include "grades/report_cards/report_cards.h"
#include "grades/reports/grade_distribution.h"
#include "grades/reports/grade_report.h"
#include "grades/summary_labels/summary_labels.h"
#include "grades/teacher_to_office/outside_gradebook.h"
#include "grades/teacher_to_office/teacher_to_office.h"
#include "grades/transcripts/area_query/course_area_query.h"
#include "grades/transcripts/building_import/building_import.h"
#include "grades/transcripts/catalogues/course_list.h"
#include "grades/transcripts/catalogues/courses_window.h"
#include "grades/transcripts/catalogues/grades_window.h"
#include "grades/transcripts/credit_check/detail_report.h"
#include "grades/transcripts/credit_check/overview_report.h"
#include "grades/transcripts/editing/edit_transcripts_window.h"
#include "grades/transcripts/official/print_transcripts.h"
#include "grades/transcripts/requirements/credits_window.h"
#include "grades/transcripts/requirements/subject_areas_window.h"
#include "grades/transcripts/up_to_date/bring_up_to_date.h"
#include "grades/utilities/utility_commands.h"
#include "grades/vocabulary/grade_values_window.h"
#include "scheduling/schedules/schedule_window.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "shell/commands.h"
#include "testscores/import/import_command.h"
#include "testscores/query/query_dialog.h"
#include "testscores/records/test_scores_window.h"
#include "testscores/selections/selections_window.h"

namespace {
using enum Right;
using enum Login;

constexpr Command entry[] = {
    {1301, "Edit Grades", Run<EditGradesCommand>, {}, OneSchool, true},
    Line,
    {1303, "List Entry", Run<ListEntryCommand>, {}, OneSchool},
    {1304, "ZererIvor Izura", Run<TeacherToOfficeImport>, {}, OneSchool},  // standards have a right of their own
    {1305, "Pinnacle Teacher To Office", Run<OutsideGradebookImport>, Changes(Grades), OneSchool, false,
     District_ImportsOutsideGradebook},
};
constexpr Command reports[] = {
    {1401, "Report Cards", Run<RunReportCards>, {}, OneSchool},
    {1402, "Honor Roll", Run<RunHonorRoll>, {}, OneSchool},
    {1403, "Class Rank", Run<RunClassRank>, {}, OneSchool},
    {1404, "Grade Distribution", Run<RunGradeDistribution>, {}, OneSchool},
    {1405, "Grade Report", Run<RunGradeReport>, {}, OneSchool},
    {1406, "Grade Point Averages", Run<RunGradePointAverages>, {}, OneSchool},
    {1407, "Summary Labels", Run<RunSummaryLabels>, {}, OneSchool},
    Line,
    {1409, "Midterm Report Cards", Run<RunMidtermReportCards>, {}, OneSchool},
    {1410, "Midterm Grade Report", Run<RunMidtermGradeReport>, {}, OneSchool},
    Line,
    {1412, "Print Progress Reports", Run<RunPrintProgressReports>},
    {1413, "Clear Progress Reports", Run<RunClearProgressReports>, Changes(Grades)},
    Line,
    {1415, "Design Report Card Forms", Run<RunDesignReportCardForms>, Changes(Grades)},
    {1416, "Print Report Card Forms", Run<RunPrintReportCardForms>, {}, OneSchool},
};
constexpr Command utilities[] = {
    {1501, "Transfer Credits and Grade Points", Run<TranscriptLinkerNotice>},
    Line,
    {1503, "Edit Comments", Run<EditCommentsWindow>, {}, OneSchool},
    {1504, "Delete Comments", Run<DeleteComments>, Changes(Grades)},
    {1505, "Delete Midterm Grades and Comments", Run<DeleteMidtermGradesAndComments>, Changes(Grades)},
    {1506, "Edit Grade Values", Run<EditGradeValuesWindow>, {}, OneSchool},
    Line,
    {1508, "Show GPA", Run<RunShowGPA>, {}, OneSchool},
};
constexpr Command transcriptRows[] = {
    {1801, "Bring %02d-%02d Up To Date", Run<BringTranscriptsUpToDate>, Changes(Grades), OneSchool},
    Line,
    {1803, "Edit Student Transcripts", Run<OpenEditTranscripts>, {}, Any, true},
    {1804, "Print Transcripts", Run<PrintTranscriptsCommand>},
    Line,
    {1806, "Edit Transcript Courses", Run<EditTranscriptCoursesCommand>},
    {1807, "Print Transcript Courses", Run<PrintTranscriptCoursesCommand>},
    {1808, "Edit Transcript Grades", Run<EditTranscriptGradesCommand>},
    Line,
    {1810, "Import Transcripts from 2nd QEL Building", Run<ImportFrom2ndBuildingCommand>, Changes(Grades), OneSchool},
    Line,
    {1812, "Edit Student Test Scores", Run<OpenTestScoresWindow>, {}, Any, true},
    {1813, "Test Scores Selections", Run<TestScoreSelectionsDialog>},
    {1814, "Import Test Scores", Run<ImportTestScoresCommand>, Changes(Grades)},
    {1815, "Test Scores Query", Run<RunTestScoresQuery>},
    {1816, "Export NWEA CRF Data", Run<ExportNweaCrfCommand>, {}, OneSchool},
    {1817, "Export NWEA SPF Data", Run<ExportSPFData>},
    {1818, "Export AIMSWeb Student Data", Run<ExportAIMSWebData>, Reads(Sensitive)},
    Line,
    {1820, "Edit Subject Areas", Run<EditSubjectAreas>},
    {1821, "Edit Graduation Credit Requirements", Run<EditGradCreditRequirements>, {}, OneSchool},
    {1822, "Credit Check Detail for a Student", Run<CreditCheckDetailCommand>, {}, OneSchool},
    {1823, "Credit Check Overview", Run<CreditCheckOverviewCommand>, {}, OneSchool},
    Line,
    {1825, "Course Area Query", Run<CourseAreaQueryCommand>},
};
}  // namespace

const CommandMenu GradeEntryMenu{"Entry", entry, Reads(Grades)}, GradeReportsMenu{"Reports", reports, Reads(Grades)},
    GradeUtilitiesMenu{"Utilities", utilities, Reads(Grades)},
    TranscriptsMenu{"Transcripts", transcriptRows, Reads(Grades)};
