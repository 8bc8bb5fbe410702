#include "scheduled_school.h"
#include "scheduling/class_lists/class_lists.h"
#include "scheduling/class_lists/registration_list.h"
#include "scheduling/course_list/course_data_list.h"
#include "scheduling/course_list/directory_files.h"
#include "scheduling/loads/course_tally.h"
#include "scheduling/loads/load_print.h"
#include "scheduling/loads/utilization.h"
#include "scheduling/student_forms/student_schedules.h"
#include "scheduling/student_forms/verify_registration.h"
#include "scheduling/student_reports/registration_check.h"
#include "scheduling/student_reports/schedule_table.h"

namespace {
using ScheduleReports = ScheduledSchool;

TEST_F(ScheduleReports, OpenNothingWithoutTheRightToRead) {  // the script has no step: any window fails the test
  SessionPrivileges.Schedules = noAccess;
  for (const auto command :
       {PrintSchedulesCommand, ReferenceCardsCommand, ScheduleTableCommand, VerifyRegistrationCommand,
        RegistrationCheckCommand, CourseDataListCommand, ClassListsCommand, CourseTallyCommand, LoadPrintCommand,
        CourseRegistrationCommand, TeacherUtilizationCommand, RoomUtilizationCommand})
    command();
  PrintSchedulesFromEditWindow(1);
  EXPECT_FALSE(ExportsMenu_CourseDirectory());
  EXPECT_FALSE(ExportsMenu_StudentSchedules(FormerStudents::Without));
}
}  // namespace
