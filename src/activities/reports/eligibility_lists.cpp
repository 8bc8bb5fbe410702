#include "activities/reports/eligibility_lists.h"

#include <algorithm>

#include "activities/activity_rules.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "reports/table_report.h"
#include "session/school_calendar.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"

namespace activities {
namespace {
struct Row {
  std::string name, birthDate, enrollmentDate, semesters;
};

std::string blank(const Row&) { return ""; }
constexpr const char* transfer = "IF A TRANSFER STUDENT";  // filled in by hand

// clang-format off
const std::vector<ListColumn<Row>> columns{
    {"Student",                     25, Align::Left,   &Row::name},
    {"Birthdate",                    8, Align::Right,  &Row::birthDate},
    {"Enrollment\nDate",             9, Align::Right,  &Row::enrollmentDate},
    {"Num\nof\nSems",                5, Align::Center, &Row::semesters},
    {"Progress\nToward\nGraduation", 9, Align::Center, [](const Row&) { return "Yes"; }},
    {"Transfer\nFrom",              10, Align::Center, blank, transfer},
    {"Date\nEnrollment",            10, Align::Center, blank, transfer},
    {"Eligibility\nBasis",           9, Align::Center, blank, transfer},
    {"Date\nEligibility",            9, Align::Center, blank, transfer}};
// clang-format on

Row rowOf(const RunStudent& found, const SchoolCalendar& calendar, int semester) {
  const StudentSummaryRecord& student = *found.summary;
  return {FormatStudentName_LastFirst(student),
          Fmt("%02d/%02d/%02d", student.BirthMonth, student.BirthDate, student.BirthYear % 100),
          student.IsMember ? Date_ToText(calendar.date(FirstMemberDay(*found.attendance))) : "",
          std::to_string(HighSchoolSemesters(student.Grade, semester))};
}

std::vector<ReportLine> titlesOf(const ActivityDef& activity, const ActivityYearDef& year, int semester) {
  return {"Eligibility List",
          " ",
          {{"Activity Name: " + activity.ActivityName.str(), 0},
           {"Coach/Advisor: " + year.Advisor.str(), 46},
           {Fmt("Semester: %d", semester), 0, Align::Right}},
          ReportRule::Black};
}

std::vector<ReportLine> signatures() {
  constexpr int dateColumn = 58;
  return {" ",
          {{std::string(48, '_'), 0}, {std::string(40, '_'), dateColumn}},
          {{"Signature of Principal", 0}, {"Date", dateColumn}}};
}
}  // namespace
}  // namespace activities

void PrintEligibilityLists(const ActivityDefs& definitions, std::span<const ActivityDef> chosen, int semester) {
  using namespace activities;
  std::optional<StudentActivities> records = MemList_Follow() ? ReadAllStudentActivities() : std::nullopt;
  const std::optional<StudentRun> run = records ? StudentRun::load(Rows::Attendance) : std::nullopt;
  const std::optional<SchoolCalendar> calendar = run ? SchoolCalendar::load() : std::nullopt;
  if (!calendar) return;
  std::erase_if(*records, [](const StudentActivityRec& record) {
    return record.Year != CurrentSchoolYear || !MemList_FindStudent(record.StuRefNum);
  });
  SortRoster(*records);

  TableReport<Row> report(columns, {.name = "Eligibility Lists"});
  bool anybody = false;
  for (const ActivityDef& activity : chosen) {
    if (!std::ranges::count(*records, activity.ActivityID, &StudentActivityRec::ActivityID)) continue;
    anybody = true;
    report.newPage(titlesOf(activity, *definitions.inYear(activity.ActivityID, CurrentSchoolYear), semester));
    for (const StudentActivityRec& record : *records)
      if (record.ActivityID == activity.ActivityID)
        report.add(rowOf(run->at(MemList_FindStudent(record.StuRefNum)), *calendar, semester));
    report.foot(signatures());
  }
  if (anybody)
    report.preview();
  else
    WarningBox("No students are on the roster.");
}

void EligibilityListsCommand() {
  constexpr int form = 349, all = 1;
  constexpr ItemId activityChoice = 2701, firstSemester = 2401;
  const std::optional<ActivityDefs> definitions = MayOpenActivities() ? ActivityDefs::load() : std::nullopt;
  if (!definitions || !CheckSomeActivityIsActive(*definitions)) return;
  std::span<const ActivityDef> chosen = definitions->active();
  int semester = 1;
  {
    const DlgScope dialog(form);
    Combo_Append(activityChoice, "All");
    for (const ActivityDef& activity : chosen) Combo_Append(activityChoice, activity.ActivityName);
    Combo_SetSelection(activityChoice, all);
    Radio_Check(firstSemester, semester);
    Win_Show(dialog);
    for (ItemId hit; (hit = Dlg_Modal()) != OK;)
      if (hit == Cancel) return;
    if (const int entry = Combo_GetSelection(activityChoice); entry != all) chosen = chosen.subspan(entry - all - 1, 1);
    semester = Radio_Get(firstSemester, 2);
  }
  PrintEligibilityLists(*definitions, chosen, semester);
}
