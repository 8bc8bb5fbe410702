#include "attendance/reports/report_for_a_student.h"

#include "attendance/reports/report_parts.h"
#include "platform/alerts.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "scheduling/student_report_options.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/contact_kinds.h"
#include "students/student_values.h"

namespace attendance {
namespace {
constexpr ListedDay::Place Places[] = {ListedDay::TardyAm, ListedDay::TardyPm, ListedDay::AbsentAm,
                                       ListedDay::AbsentPm};

struct Student {
  RunStudent rows;
  std::vector<FoundContact> contacts;
  std::vector<ListedDay> days;
};

struct Selection {
  StudentRun run;
  DayRange days;
  std::vector<Student> students = {};
};

// None: nobody, or a failure; the user has been told.
std::optional<Selection> loadSelection(const StudentSelection& choice, DayRange days) {
  const std::vector<int> recordNumbers = SelectStudents(choice);
  if (recordNumbers.empty()) return {};
  std::optional<StudentRun> run = StudentRun::load(Rows::Attendance | Rows::Contacts);
  if (!run) return {};
  std::optional<Selection> selection{{std::move(*run), days}};
  for (const int recordNumber : recordNumbers) {
    const RunStudent student = selection->run.at(recordNumber);
    if (!isInAttendance(*student.summary)) continue;
    auto listed = listedDays(student, days);
    if (!listed) return {};
    selection->students.push_back({student,
                                   contactsOf(selection->run.contacts(), student.summary->StuRefNum, PrimaryForReports),
                                   std::move(*listed)});
  }
  return selection;
}

// The text file

enum class CoveringLine { No, Yes };

std::vector<std::string> fileLine(const Student& student, const ListedDay& day, const SchoolCalendar& calendar) {
  const StudentSummaryRecord& summary = *student.rows.summary;
  std::vector<std::string> line{num(summary.StudentID), FormatStudentName_LastFirst(summary), gradeLabel(summary),
                                num(day.number), dayText(calendar, day.number)};
  for (const ListedDay::Place place : Places) line.push_back(day.markText(place));
  static const ContactRecord nobody{};
  for (const std::size_t n : {0, 1}) {
    const ContactRecord& contact = n < student.contacts.size() ? student.contacts[n].contact : nobody;
    line.push_back(FormatContactName(contact));
    line.push_back(GetContactPhoneOfKind(contact, HomePhone));
  }
  return line;
}

bool ExportReportForAStudent(const Selection& selection, const SchoolCalendar& calendar, CoveringLine covering) {
  const auto file = AskOutputFile("Report For A Student", "Save Text file as:");
  if (!file) return false;
  const std::vector<std::string> titles{
      "Stu #",           "Name",  "Grade",           "Day #", "Date", "Tardy AM", "Tardy PM", "Absent AM", "Absent PM",
      "Primary Contact", "Phone", "Primary Contact", "Phone"};
  FileWriter writer(Join::Tab, "\r");
  if (covering == CoveringLine::Yes) {
    std::vector<std::string> line(titles.size());
    const int first = selection.days.first + 1, last = selection.days.last + 1;
    line.front() = Fmt("Report For A Student covering day # %d  %s  through day # %d  %s", first,
                       dayText(calendar, first).c_str(), last, dayText(calendar, last).c_str());
    writer.add(line);
    writer.add(std::vector<std::string>(titles.size()));
  }
  writer.add(titles);
  for (const Student& student : selection.students)
    for (const ListedDay& day : student.days) writer.add(fileLine(student, day, calendar));
  return writer.save(*file, IoErrorCreatingTextFile);
}

// The pages

std::vector<ListColumn<ListedDay>> columnsOf(const SchoolCalendar& calendar) {
  std::vector<ListColumn<ListedDay>> columns{
      {"#", 3, Align::Right, [](const ListedDay& day) { return num(day.number); }},
      {"Day Name", 16, Align::Left, [&](const ListedDay& day) { return dayText(calendar, day.number); }}};
  for (const ListedDay::Place place : Places)
    columns.push_back({"", 12, Align::Left, [=](const ListedDay& day) { return day.markText(place); }});
  columns.back().chars = 0;
  return columns;
}

std::vector<ReportLine> titlesOf(const Student& student) {
  constexpr int second = 38, third = 53, fourth = 80;
  const StudentSummaryRecord& summary = *student.rows.summary;
  std::vector<ReportLine> lines{
      {{FormatStudentName_LastFirst(summary), 0, Align::Left, Bold},
       {Fmt("Student #: %d", summary.StudentID), second},
       {"Grade: " + gradeLabel(summary), third + 6},
       {Fmt("Birthdate: %2d/%02d/%d", summary.BirthMonth, summary.BirthDate, summary.BirthYear), fourth}},
      " "};
  for (const FoundContact& found : student.contacts)
    lines.push_back({{.text = FormatContactName(found.contact), .chars = second - 1},
                     {.text = GetContactPhoneOfKind(found.contact, HomePhone), .at = second},
                     {.text = found.contact.Address.str(), .at = third, .chars = fourth - third - 1},
                     {.text = FormatCityStateZip(found.contact), .at = fourth}});
  lines.push_back(ReportRule::Light);
  return lines;
}

// A line for each stretch of enrollment.
std::vector<ReportLine> summaryOf(const RunStudent& student, DayRange days, const AttendanceTally& tally,
                                  const SchoolCalendar& calendar) {
  std::vector<ReportLine> lines;
  for (const DayRange span : FindEnrollmentSpans(*student.attendance, days)) {
    const TallyRow sums = tally.student(student.slot, span).value_or(StudentFigures{}).values;
    lines.push_back({{Fmt("Days Absent:%5.1f (%.1f Ex, %.1f Un)   Present:%5.1f   Enrolled:%5.1f",
                          sums[TallyOf::DaysAbsent], sums[TallyOf::DaysAbsentExc], sums[TallyOf::DaysAbsentUnx],
                          sums[TallyOf::DaysPresent], sums[TallyOf::DaysPresent] + sums[TallyOf::DaysAbsent])},
                     {Fmt("Tardies: %.0f (%.0f Ex, %.0f Un)", sums[TallyOf::Tardies], sums[TallyOf::TardiesExc],
                          sums[TallyOf::TardiesUnx]),
                      56},
                     {Fmt("Start: %s  End: %s", dateText(calendar, span.first + 1).c_str(),
                          dateText(calendar, span.last + 1).c_str()),
                      0, Align::Right}});
  }
  return lines;
}

void ReportForAStudent(const Selection& selection, const SchoolCalendar& calendar) {
  if (selection.students.empty()) return WarningBox("The selected students are not included in attendance.");
  const std::optional<AttendanceTally> tally = AttendanceTally::load({.days = selection.days}, &selection.run);
  if (!tally) return;
  TableReport<ListedDay> report(columnsOf(calendar),
                                {.name = "Report for a Student",
                                 .titles = {{daysText(calendar, selection.days), 0, Align::Center}, ReportRule::Black},
                                 .none = "  No absences or tardies for this student.",
                                 .textFile = [&] { ExportReportForAStudent(selection, calendar, CoveringLine::Yes); }});
  for (const Student& student : selection.students) {
    report.newPage(titlesOf(student));
    report.add(student.days);
    report.foot(summaryOf(student.rows, selection.days, *tally, calendar));
  }
  report.preview();
}
}  // namespace
}  // namespace attendance

void RunReportForAStudent() {
  using namespace attendance;
  const auto calendar = loadCalendar();
  ReferenceCardsOptions options{.Mode = ReferenceCardsOptions::DailyAttendance};
  if (!calendar || !ReferenceCardsOptionsDialog(options, *calendar) || !LoadForReport()) return;
  if (const auto selection = loadSelection(options.students, {options.FromDay - 1, options.ToDay - 1}))
    ReportForAStudent(*selection, *calendar);
}

bool ExportReportForAStudentAllStudents() {
  using namespace attendance;
  if (!MayRead(Right::Attendance)) {
    WarningBox("You do not have access to Attendance.  The attendance file is not written.");
    return false;
  }
  const auto calendar = loadCalendar();
  const auto selection = calendar ? loadSelection({.by = PickBy::Grade, .from = 0, .to = 12}, {}) : std::nullopt;
  return selection && ExportReportForAStudent(*selection, *calendar, CoveringLine::No);
}
