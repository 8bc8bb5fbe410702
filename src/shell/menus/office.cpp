// Students, daily attendance, contacts and activities.
#include "activities/definitions/activities_editor.h"
#include "activities/definitions/commendations_editor.h"
#include "activities/definitions/ties_window.h"
#include "activities/records/rosters_window.h"
#include "activities/records/student_activities_window.h"
#include "activities/reports/activities_query.h"
#include "activities/reports/eligibility_lists.h"
#include "attendance/calendar/day_names_window.h"
#include "attendance/calendar/special_days_window.h"
#include "attendance/daily/edit_attendance_window.h"
#include "attendance/daily/enter_attendance_window.h"
#include "attendance/reports/attendance_totals.h"
#include "attendance/reports/drop_add_report.h"
#include "attendance/reports/membership_count.h"
#include "attendance/reports/report_by_student.h"
#include "attendance/reports/report_for_a_day.h"
#include "attendance/reports/report_for_a_student.h"
#include "exports/export_all_files.h"
#include "exports/library/library_export.h"
#include "exports/study_tool_export.h"
#include "foodservice/reports/lunch_status_report.h"
#include "forms/student_info/stu_info_designer.h"
#include "forms/student_info/stu_info_run.h"
#include "lists/labels/custom_labels.h"
#include "lists/labels/mailing_labels.h"
#include "lists/windows/lists_window.h"
#include "mail/messages/send_messages.h"
#include "office/contacts/contact_duplicates.h"
#include "office/contacts/contact_reports.h"
#include "office/contacts/edit_contacts_window.h"
#include "office/contacts/merge_submissions.h"
#include "office/enrollment/enrollment_dialogs.h"
#include "office/reports/exceptions_report.h"
#include "shell/commands.h"
#include "shell/main_lines.h"
#include "staff/advisors/advisees_window.h"
#include "staff/advisors/advisor_lists.h"
#include "staff/teachers/teachers_rooms_window.h"

namespace {
using enum Right;
using enum Login;

void editDayNames() {
  DayNamesCommand();
  RefreshSchoolDayLine();
}

constexpr Command student[] = {
    {401, "Enter Attendance", Run<EnterDailyAttendanceWin>, {}, Building},
    {402, "Edit Attendance", Run<EditAttendanceWin_Open>, {}, Building},
    Line,
    {404, "Lists", Run<Office_Lists>, Reads(StudentGeneralData)},
    {405, "Custom Labels", Run<Office_CustomLabels>, Reads(StudentGeneralData)},
    {406, "Mailing Labels", Run<Office_MailingLabels>, Reads(StudentGeneralData)},
    Line,
    {408, "Design Student Information Forms", Run<DesignStudentInfoForms>, Changes(Attendance)},
    {409, "Print Student Information Forms", Run<PrintStudentInfoForms>, Reads(StudentGeneralData)},
    Line,
    {411, "Send Email Messages", Run<SendEmailMessagesCommand>, Reads(StudentGeneralData)},
    Line,
    {413, "Exceptions", Run<ExceptionsCommand>, Reads(StudentGeneralData)},
    {414, "Status Report", Run<Office_StatusReport>, Reads(Sensitive)},
    Line,
    {416, "Drop Student", Run<DropStudentCommand>, Changes(Attendance), Building},
    {417, "Add Student", Run<AddStudentCommand>, Changes(Attendance), Building},
    {418, "Re-enter Student", Run<ReEnterStudentCommand>, Changes(Attendance), Building},
};
constexpr Command attendanceReports[] = {
    {501, "For A Day", Run<RunReportForADay>, {}, Building},
    {502, "Attendance Totals", Run<RunAttendanceTotals>},
    {503, "By Student", Run<RunReportByStudent>, {}, Building},
    {504, "For A Student", Run<RunReportForAStudent>, {}, Building},
    {505, "Membership Count", Run<RunMembershipCount>},
    {506, "Drop / Add", Run<DropAddReport>, {}, Building, true},
    {507, "Abs / Tdy Check", Run<RunAbsentTardyCheck>, {}, Building},
};
constexpr Command day[] = {{601, "Day Names", Run<editDayNames>}, {602, "Special Days", Run<SpecialDaysWindow>}};
constexpr Command staff[] = {
    {701, "Teachers / Rooms", Run<EditTeachersAndRooms>, {}, OneSchool},
    {702, "Advisor Lists", Run<AdvisorListsCommand>, Reads(StudentGeneralData), OneSchool},
    {703, "Assign Advisees", Run<AssignAdvisees>, Changes(StudentGeneralData), OneSchool},
};
constexpr Command contacts[] = {
    {9501, "Edit Contacts", Run<EditContactsCommand>, Reads(StudentGeneralData), Any, true},
    {9502, "Merge Contact Submissions", Run<MergeContactSubmissionsDialog>, Changes(StudentGeneralData)},
    {9503, "Contact Modification Report", Run<ContactModificationReport>, Reads(StudentGeneralData)},
    {9504, "Print Directory", Run<PrintContactDirectory>, Reads(StudentGeneralData)},
    Line,
    {9506, "Remove Duplicate Contact Records", Run<RemoveDuplicateContacts>, Changes(StudentGeneralData)},
};
constexpr Command activities[] = {
    {10001, "Edit Activity Definitions", Run<EditActivityDefinitions>},
    {10002, "Edit Special Commendations", Run<EditSpecialCommendations>},
    Line,
    {10004, "Activities and Commendations", Run<OpenActivitiesWindow>},
    Line,
    {10006, "Edit Student Activities", Run<EditStudentActivities>},
    {10007, "Edit Activity Rosters", Run<EditActivityRosters>},
    Line,
    {10009, "Activities Query", Run<ActivitiesQueryCommand>},
    Line,
    {10011, "Eligibility Lists", Run<EligibilityListsCommand>},
};
constexpr Command exports[] = {
    {21401,
     "Export All Files",
     Run<ExportAllFiles>,
     {Reads(Schedules), Reads(Grades), Reads(PeriodAttendance)},
     OneSchool},
    Line,
    {420, "Export Library Files", Run<ExportLibraryFiles>, Reads(StudentGeneralData)},
    {421, "Export Study Tool Files", Run<ExportStudyToolFiles>, Reads(StudentGeneralData)},
};
}  // namespace

const CommandMenu StudentMenu{"Student", student, Reads(Attendance)},
    AttendanceReportsMenu{"Reports", attendanceReports, Reads(Attendance)}, DayMenu{"Day", day, Reads(Attendance)},
    StaffMenu{"Staff", staff, Reads(Attendance)}, ContactsMenu{"Contacts", contacts, Reads(StudentGeneralData)},
    ActivitiesMenu{"Activities", activities, Reads(Activities)}, ExportsMenu{"Exports", exports};
