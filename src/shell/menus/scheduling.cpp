#include "exports/course_disaggregation.h"
#include "scheduling/aid/aid_window.h"
#include "scheduling/class_lists/class_lists.h"
#include "scheduling/class_lists/registration_list.h"
#include "scheduling/class_lists/unscheduled_students.h"
#include "scheduling/conflicts/conflict_analysis.h"
#include "scheduling/conflicts/conflict_reports.h"
#include "scheduling/course_data/course_window.h"
#include "scheduling/course_data/prior_year_courses.h"
#include "scheduling/course_list/course_data_list.h"
#include "scheduling/loads/course_tally.h"
#include "scheduling/loads/load_print.h"
#include "scheduling/loads/utilization.h"
#include "scheduling/prerequisites/catalog.h"
#include "scheduling/prerequisites/check_reports.h"
#include "scheduling/prerequisites/edit_window.h"
#include "scheduling/registration/add_courses_window.h"
#include "scheduling/registration/course_picker.h"
#include "scheduling/registration/courses_to_add_window.h"
#include "scheduling/registration/move_students.h"
#include "scheduling/scheduler/locking_options.h"
#include "scheduling/scheduler/schedule_commands.h"
#include "scheduling/schedules/schedule_window.h"
#include "scheduling/student_forms/student_schedules.h"
#include "scheduling/student_forms/verify_registration.h"
#include "scheduling/student_reports/registration_check.h"
#include "scheduling/student_reports/schedule_table.h"
#include "scheduling/study/study_data_window.h"
#include "scheduling/study/study_reports.h"
#include "shell/commands.h"

namespace {
using enum Right;

constexpr Command develop[] = {
    {801, "Bulk Load Courses", Run<BulkLoadCoursesCommand>, Changes(Schedules), Login::OneSchool},
    {802, "Conflict Analysis", Run<ConflictAnalysisCommand>, {}, Login::OneSchool},
    {803, "Scheduling Aid", Run<SchedulingAidCommand>, Changes(Schedules), Login::OneSchool},
    {804, "Move Students", Run<MoveStudentsCommand>, Changes(Schedules), Login::OneSchool},
    Line,
    {806, "Student Conflicts", Run<StudentConflictsCommand>, {}, Login::OneSchool},
    {807, "Schedule Students", Run<ScheduleStudentsCommand>, Changes(Schedules), Login::OneSchool},
    {808, "Conflicts For A Student", Run<ConflictsForAStudentCommand>, {}, Login::OneSchool},
    {809, "Schedule A Student", Run<ScheduleAStudentCommand>, Changes(Schedules), Login::OneSchool},
    Line,
    {811, "Locking Options", Run<LockingOptionsCommand>},
};
constexpr Command schedules[] = {
    {901, "Edit Schedules", Run<SchedGradesWin_Open>, {}, Login::OneSchool, true},
    {902, "Print Schedules", Run<PrintSchedulesCommand>, {}, Login::OneSchool},
    {903, "Reference Cards", Run<ReferenceCardsCommand>, {}, Login::OneSchool},
    {904, "Schedule Table", Run<ScheduleTableCommand>, {}, Login::OneSchool},
    {905, "Verify Registration", Run<VerifyRegistrationCommand>, {}, Login::OneSchool},
    {906, "Registration Check", Run<RegistrationCheckCommand>, {}, Login::OneSchool},
    {907, "Add Courses", Run<AddCoursesWindow>, Changes(Schedules), Login::OneSchool},
};
constexpr Command courses[] = {
    {1001, "Edit Course Data", Run<EditCourseDataCommand>, {}, Login::OneSchool},
    {1002, "Course Data List", Run<CourseDataListCommand>, {}, Login::OneSchool},
    {1003, "Class Lists", Run<ClassListsCommand>, {}, Login::OneSchool},
    {1004, "Drop Courses", Run<DropCoursesCommand>, Changes(Schedules), Login::OneSchool},
    {1005, "Course Tally", Run<CourseTallyCommand>, {}, Login::OneSchool},
    {1006, "Load Print", Run<LoadPrintCommand>, {}, Login::OneSchool},
    {1007, "Course Registration", Run<CourseRegistrationCommand>, {}, Login::OneSchool},
    {1008, "Unscheduled Students", Run<UnscheduledStudentsCommand>, {}, Login::OneSchool},
    {1009, "Courses To Add", Run<CoursesToAddWindow>, Changes(Schedules), Login::OneSchool},
    {1010, "Course Disaggregation Data", Run<CourseDisaggregationCommand>, {}, Login::OneSchool},
    Line,
    {1012, "Import Course Data from Prior Year", Run<ImportCourseDataPriorYear>, Changes(Schedules), Login::OneSchool},
};
constexpr Command utilization[] = {
    {1101, "Teacher Utilization", Run<TeacherUtilizationCommand>, {}, Login::OneSchool},
    {1102, "Room Utilization", Run<RoomUtilizationCommand>, {}, Login::OneSchool},
};
constexpr Command study[] = {
    {1201, "Edit Data", Run<EditStudyDataWindow>, {}, Login::OneSchool},
    {1202, "Study Analysis", Run<StudyAnalysisCommand>, {}, Login::OneSchool},
    {1203, "Study Lists", Run<StudyListsCommand>, {}, Login::OneSchool},
};
constexpr Command prerequisites[] = {
    {21301, "Edit Prerequisites", Run<EditPrerequisitesDialog>, {}, Login::OneSchool},
    {21302, "Prerequisites Check for a Student", Run<PrereqCheckForStudentsCommand>},
    {21303, "Prerequisites Check Overview", Run<PrereqCheckOverviewCommand>},
    {21304, "Prerequisites Catalog", Run<RunPrerequisitesCatalog>},
};
}  // namespace

const CommandMenu DevelopMenu{"Develop", develop, Reads(Schedules)},
    SchedulesMenu{"Student", schedules, Reads(Schedules)}, CourseMenu{"Course", courses, Reads(Schedules)},
    UtilizationMenu{"Staff", utilization, Reads(Schedules)}, StudyMenu{"Study", study, Reads(Schedules)},
    PrerequisitesMenu{"Prerequisites", prerequisites, Reads(Schedules)};
