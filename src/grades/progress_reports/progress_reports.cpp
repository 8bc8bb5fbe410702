#include "grades/progress_reports/progress_reports.h"

#include <algorithm>

#include "grades/progress_reports/progress_page.h"
#include "grades/progress_reports/progress_text.h"
#include "platform/alerts.h"
#include "reports/table_report.h"
#include "reports/unreached.h"
#include "session/course_table.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/runs/mailing.h"

namespace grades {
namespace {
using Files = std::vector<ProgressFileEntry>;

// The texts of the two commands in the list of files.
struct Listing {
  const char *title, *column, *verb;
  std::string selection = {};
};

std::string teachersOwnName(const ProgressFileEntry& file) {
  constexpr std::size_t numbers = 5, extension = 4;
  const std::string name = file.name();
  return name.size() < numbers + extension ? "???" : name.substr(numbers, name.size() - numbers - extension);
}

void ProgressFiles_PrintList(const Files& files, const ProgressDates& dates, const Listing& listing) {
  using Row = ProgressFileEntry;
  constexpr int middle = 53;
  const std::string range =
      Fmt("Date Range: %s to %s", Date_ToText(dates.start).c_str(), Date_ToText(dates.end).c_str());
  TableReport<Row> report(
      {{listing.column, 7, Align::Left, [](const Row& file) { return file.selected ? "Y" : ""; }},
       {"Teacher Name", 18, Align::Left, [](const Row& file) { return progressTeacherName(file.teacher); }},
       {"Report Date", 14, Align::Left, [](const Row& file) { return Date_ToText(file.date); }},
       {"Filename", 32, Align::Left, teachersOwnName},
       {"Progress Reports", 14, Align::Right, [](const Row& file) { return std::to_string(file.bodies.size()); }}},
      {.name = listing.title,
       .titles = {{ReportText{listing.title}, ReportText{range, middle}}, ReportLine(listing.selection, middle)}});
  for (const Row& file : files) report.add(file, file.selected ? Plain : Italic);
  report.gap();
  report.line(Fmt("This process will %s %d of the %d available progress report files.", listing.verb,
                  static_cast<int>(std::ranges::count(files, true, &Row::selected)), static_cast<int>(files.size())));
  report.preview();
}

std::string selectionText(const ProgressReportOptions& options) {
  const StudentSelection& students = options.students;
  switch (students.by) {
    case PickBy::Number: return Fmt("Selection is: Sequential from %d to %d", students.from, students.to);
    case PickBy::Chosen: return "Selection is: Random Students";
    case PickBy::Grade: return Fmt("Selection is: By Grade from %d to %d", students.from, students.to);
    case PickBy::Advisor:
      return "Selection is: By Advisor from " + progressTeacherName(students.from) + " to " +
             progressTeacherName(students.to);
    default: return "Selection is: By Teacher - " + progressTeacherName(options.teacher());
  }
}

std::optional<Files> askForFiles(const ProgressDates& dates) {
  const std::optional<fs::path> folder = ChooseFolder("Select the Grades Drop Folder:");
  std::optional<Files> files = folder ? ProgressFiles_Load(*folder) : std::nullopt;
  if (files)
    for (ProgressFileEntry& file : *files) file.selected = dates.contains(file.date);
  return files;
}

// None: the user has been told why.
std::vector<StudentProgressReports> collect(const Files& files, const std::vector<int>& students) {
  const std::optional<StudentRun> run = StudentRun::load(Rows::Contacts);
  if (!run) return {};
  ProgressReportsByStudent reports = ProgressReports_Collect(files, students);
  std::vector<StudentProgressReports> collected;
  for (const int student : students)
    if (reports.contains(student))
      collected.push_back(
          {MemoryList[student], AddresseesOf(run->contacts(), StuRefNumOf(student)), std::move(reports[student])});
  if (collected.empty()) WarningBox("The selected files contain no progress reports for these students.");
  return collected;
}

void PrintProgressReports(const Files& files, const ProgressReportOptions& options, const std::vector<int>& chosen) {
  const std::vector<StudentProgressReports> students = collect(files, chosen);
  if (students.empty()) return;
  const auto hasTooManyLines = [](const StudentProgressReports& each) {
    return std::ranges::any_of(each.reports,
                               [](const auto& report) { return report.lines.size() > MostProgressLines; });
  };
  if (std::ranges::any_of(students, hasTooManyLines))
    WarningBox("There were more than 500 lines for a student.  Progress_Reports - PrintBodyText()");
  const Printed printed = PrintJob_Preview([&] { ProgressReport_PrintPages(students, options); },
                                           {.setup = {.narrow = true}, .textFile = true, .title = "Progress Reports"});
  if (printed == Printed::TextFile) ExportProgressReports(students);
  if (!options.mailingAddress) return;
  std::vector<Addressee> addressees;
  for (const StudentProgressReports& each : students)
    for (const ContactRecord& contact : each.addressees) addressees.push_back({&each.student, contact});
  PreviewUnreached(printed, "Progress Reports", addressees);
}
}  // namespace
}  // namespace grades

void RunPrintProgressReports() {
  using namespace grades;
  if (!LoadAllTeachersAndRooms()) return;
  const std::optional<ProgressReportOptions> options = ProgressReportsDialog();
  if (!options || !LoadForCourseReport()) return;
  const std::vector<int> students = SelectStudents(options->students, "No students match the selection criteria.");
  std::optional<Files> files = students.empty() ? std::nullopt : askForFiles(*options);
  if (!files) return;
  if (options->byTeacher())
    for (ProgressFileEntry& file : *files) file.selected &= file.teacher == options->teacher();
  ProgressFiles_PrintList(*files, *options,
                          {"Progress Reports to be Processed", "Print", "draw from", selectionText(*options)});
  if (Alert_Question(Alert::YesNo, {"Do you wish to print this batch of progress reports?"}) == Answer::Yes)
    PrintProgressReports(*files, *options, students);
}

void RunClearProgressReports() {
  using namespace grades;
  if (!LoadAllTeachersAndRooms()) return;
  const std::optional<ProgressDates> dates = ClearProgressReportsDialog();
  const std::optional<Files> files = dates ? askForFiles(*dates) : std::nullopt;
  if (!files) return;
  ProgressFiles_PrintList(*files, *dates, {"Progress Reports to be Deleted", "Delete", "delete"});
  if (Alert_Question(Alert::YesNo, {"Do you wish to delete this batch of progress reports?"}) == Answer::Yes)
    ProgressFiles_DeleteSelected(*files);
}
