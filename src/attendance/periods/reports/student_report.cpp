// Window: Report for a Student, with its text and HTML files.
#include "attendance/periods/reports/period_parts.h"
#include "attendance/periods/reports/period_reports.h"
#include "platform/alerts.h"
#include "scheduling/student_report_options.h"
#include "session/rights.h"
#include "staff/teachers_rooms.h"

namespace periods {
namespace {
using attendance::daysText, attendance::dayText;

constexpr const char* NoEntries = "No absences or tardies in the requested range of days and reasons.";
constexpr std::pair<Mark, const char*> TotalRows[] = {
    {AbsE, "Abs Ex"}, {AbsU, "Abs Unex"}, {TdyE, "Tdy Ex"}, {TdyU, "Tdy Unex"}};

struct Student {
  int recordNumber;
  std::vector<FoundContact> contacts;
  std::vector<MarkedDay> days = {};  // with only the marks of the chosen reasons

  const StudentSummaryRecord& summary() const { return MemoryList[recordNumber]; }
  std::string total(Mark mark, int period) const {
    const auto count =
        std::ranges::count(days, mark, [&](const MarkedDay& day) { return markOf(day.row.Attend[period]); });
    return count ? num(count) : ".";
  }
};
using Students = std::vector<Student>;

// Empty: nobody, or a failure; the user has been told.
Students loadStudents(const ReferenceCardsOptions& options) {
  const std::vector<int> recordNumbers = SelectStudents(options.students);
  if (recordNumbers.empty()) return {};
  const std::optional<PeriodMarks> marks = PeriodMarks::load();
  const std::optional<StudentRun> run = marks ? StudentRun::load(Rows::Contacts) : std::nullopt;
  if (!run) return {};
  const Criterion chosen{.Reasons = options.Reasons};
  Students students;
  for (const int recordNumber : recordNumbers) {
    const std::uint32_t stuRefNum = StuRefNumOf(recordNumber);
    Student student{recordNumber, contactsOf(run->contacts(), stuRefNum, PrimaryForReports)};
    for (PeriodAttendanceRow row : marks->of(stuRefNum, options.FromDay, options.ToDay)) {
      for (int period = 0; period < SlotCount; ++period)
        if (!chosen.hasReason(row.Reason[period])) row.Attend[period] = 0;
      if (hasMark(row)) student.days.push_back({recordNumber, row});
    }
    students.push_back(std::move(student));
  }
  return students;
}

bool writeText(const Students& students, const SchoolCalendar& calendar) {
  const auto file = AskOutputFile("Report_For_A_Student", "Save Text file as:");
  if (!file) return false;
  FileWriter writer(Join::TabAfterEach, "\r");
  std::vector<std::string> line{"Day", "Student ID", "Student Name", "Family Name", "Address", "City", "State", "Zip"};
  for (int period = 0; period <= LastPeriodNumber; ++period) line.push_back(Fmt("Period %d", period));
  writer.add(line);
  for (const Student& student : students) {
    const ContactRecord contact = student.contacts.empty() ? ContactRecord{} : student.contacts.front().contact;
    for (const MarkedDay& day : student.days) {
      line = {Fmt("%-12s", dayText(calendar, day.row.DayNum).c_str()),
              numberOf(day),
              nameOf(day),
              FormatContactName(contact),
              contact.Address.str(),
              contact.City.str(),
              contact.State.str(),
              contact.Zip.str()};
      for (int period = 0; period <= LastPeriodNumber; ++period)
        line.push_back(Fmt("%1s", markAndReason(day.row, period, " ", " ").c_str()));
      writer.add(line);
    }
  }
  return writer.save(*file, "I/O Error.  Error creating text file.");
}

const std::string font = "<font face='Arial, Helvetica, sans-serif' size='2'>",
                  table = "\t\t\t<table border=\"0\" cellpadding=\"0\" cellspacing=\"2\" width=\"99%\">",
                  firstCell = "\t\t\t\t<td width=\"17%\">" + font;

std::string periodCells(const std::function<std::string(int period)>& text, const char* indent = "") {
  std::string cells;
  for (int period = 0; period <= LastPeriodNumber; ++period)
    cells += indent + ("\t\t\t\t<td width=\"9%\"><center>" + font) + text(period) + "</center></td>\r";
  return cells;
}

std::string htmlTotals(const Student& student) {
  std::string page = table + "<tr>\r\t\t\t\t<td width=\"6%\">Totals</td>\r" +
                     "\t\t\t\t<td>\r\t\t\t\t<hr>\r\t\t\t\t<hr>\r\t\t\t\t</td>\r" +
                     "\t\t\t\t</tr>\r\t\t\t</table>\r\t\t\t<br>\r" + table + "\r\t\t<tr>\r";
  for (const auto& row : TotalRows) {
    page += firstCell + row.second + "</td>\r";
    page += periodCells([&](int period) { return Fmt("%3s", student.total(row.first, period).c_str()); });
    page += row.first == TdyU ? "\t\t\t\t</tr>\r\t\t\t</table>\r" : "\t\t\t</tr>\r\t\t\t<tr>\r";
  }
  return page;
}

std::string htmlOf(const Student& student, const SchoolCalendar& calendar) {
  const auto cell = [](std::string_view text) { return "<td>" + font + escaped(text) + "</font></td>\r"; };
  const StudentSummaryRecord& summary = student.summary();
  std::string page = "<br><hr noshade><br>" + table + "\r\t\t\t\t<tr>\r\t\t\t\t\t<td width=\"35%\">" + font +
                     Fmt("Student #%d</font></td>\r", summary.StudentID) + "<td>" + font +
                     escaped(FormatStudentName_LastFirst(summary)) + "\r</font></td>\r" +
                     cell("Grade: " + GradeCodeText(summary.Grade)) + "</tr>\r";
  for (const FoundContact& found : student.contacts)
    page += "<tr><td></td>\r" + cell(FormatContactName(found.contact)) +
            cell("Phone: " + GetContactPhoneOfKind(found.contact, HomePhone)) + "</tr>";
  page += "\r\t\t\t</table>\r\t\t\t<br>\r" + table + "\r\t\t\t\t\t<tr>\t" + firstCell + "Day Name</td>\r" +
          periodCells(num, "\t\t") + "\t\t\t\t</tr>\r\t\t\t</table>\r\t\t\t<br>\r";
  for (const MarkedDay& day : student.days)
    page += table + "\r\t\t\t\t<tr>\r" + firstCell +
            Fmt("%3d %-12s</td>\r", day.row.DayNum, dayText(calendar, day.row.DayNum).c_str()) +
            periodCells([&](int period) { return markAndReason(day.row, period, " ", " "); }) + "\t\t\t</tr></table>";
  page += htmlTotals(student);
  return student.days.empty() ? page + Fmt("<blockquote>%s</blockquote>\r", NoEntries) : page;
}

void writeHtml(const Students& students, const std::string& days, const SchoolCalendar& calendar) {
  const std::string titleCell = "\t\t\t\t\t<td width=\"20%\">" + font;
  std::string page =
      "\r\r<head>\r\t<title>Report for a Student</title>\r</head>\r\r<body bgcolor=\"white\"><div align=\"left\">\r" +
      font + "\t<table border=\"0\" cellpadding=\"0\" cellspacing=\"2\" width=\"90%\">\r\t\t\t\t<tr>\r" + titleCell +
      "Report For A Student</td>\r" + titleCell + "Report for a Student</td>\r" +
      "\t\t\t\t</tr>\r\t\t\t</table>\r\t\t\t<br>\r\t\t\t\t\t" + days + "\r";
  for (const Student& student : students) page += htmlOf(student, calendar);
  if (std::ranges::any_of(students, [](const Student& student) { return !student.days.empty(); }))
    page += "<br>\r<b>Reasons:</b>\r<center><table border='0' cellpadding='0' cellspacing='2' width='100%'>\r" +
            htmlReasonRows('\'') + "\r</table></center>";
  writeHtmlFile("Report_For_A_Student.html", page + "\t\t</div>\r\r</body>\r\r");
}

std::vector<ReportLine> titlesOf(const Student& student) {
  constexpr int nameAt = 23, gradeAt = 58;
  const StudentSummaryRecord& summary = student.summary();
  const std::string advisor = Str_Trim(AdvisorText(summary));
  std::vector<ReportLine> lines;
  lines.push_back({ReportText{Fmt("Student #: %d", summary.StudentID)},
                   ReportText{FormatStudentName_LastFirst(summary), nameAt, Align::Left, Bold},
                   ReportText{"Grade: " + GradeCodeText(summary.Grade), gradeAt},
                   ReportText{advisor.empty() ? "" : "Advisor: " + advisor, 0, Align::Right}});
  for (const FoundContact& found : student.contacts)
    lines.push_back({ReportText{FormatContactName(found.contact), nameAt},
                     ReportText{"Phone: " + GetContactPhoneOfKind(found.contact, HomePhone), gradeAt}});
  return lines;
}

void addStudent(TableReport<MarkedDay>& report, const Student& student, const Criterion::ReasonFlags& reasons) {
  report.newPage(titlesOf(student));
  report.add(student.days);
  report.gap();
  report.together([&] {
    report.addCells({{"Totals", Bold, 2}});
    report.rule(ReportRule::Double);
    for (const auto& [mark, label] : TotalRows) {
      std::vector<ReportCell> cells{{}, {label}};
      for (int period = 0; period <= LastPeriodNumber; ++period) cells.push_back({student.total(mark, period)});
      report.addCells(std::move(cells));
    }
  });
  report.gap();
  if (student.days.empty())
    report.line(NoEntries);
  else
    addReasonLegend(report, reasons);
}
}  // namespace
}  // namespace periods

void PeriodReportForAStudentCommand() {
  using namespace periods;
  const auto calendar = loadReasonsAndCalendar();
  ReferenceCardsOptions options{.Mode = ReferenceCardsOptions::ClassroomAttendance};
  if (!calendar || !ReferenceCardsOptionsDialog(options, *calendar) || !LoadForReport()) return;
  const Students students = loadStudents(options);
  if (students.empty()) return;
  const std::string days = daysText(*calendar, {options.FromDay - 1, options.ToDay - 1});
  std::vector<ListColumn<MarkedDay>> columns{
      {"Day", 4, Align::Right, [](const MarkedDay& day) { return num(day.row.DayNum); }},
      {"Name", 16, Align::Left, [&](const MarkedDay& day) { return dayText(*calendar, day.row.DayNum); }}};
  addPeriodColumns(columns, "", " ");
  TableReport<MarkedDay> report(columns, {.name = "Report for a Student",
                                          .titles = {ReportLine(days, 0, Align::Center)},
                                          .textFile = [&] { writeText(students, *calendar); },
                                          .htmlFile = [&] { writeHtml(students, days, *calendar); }});
  for (const Student& student : students) addStudent(report, student, options.Reasons);
  report.preview();
}

bool ExportPeriodAttendanceForAllStudents() {
  using namespace periods;
  if (!MayRead(Right::PeriodAttendance)) {
    WarningBox("You do not have access to Period Attendance.  Its file is not written.");
    return false;
  }
  const auto calendar = SchoolCalendar::load();
  if (!calendar) return false;
  const Students students = loadStudents(
      {.Mode = ReferenceCardsOptions::ClassroomAttendance, .students = {.by = PickBy::Grade, .from = 0, .to = 12}});
  return !students.empty() && writeText(students, *calendar);
}
