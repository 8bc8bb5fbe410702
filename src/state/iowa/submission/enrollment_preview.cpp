// Window: the entries, exits and races of all reported students, to check before the state's file is made.
#include <algorithm>

#include "attendance/reports/report_options.h"
#include "platform/alerts.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "state/iowa/iowa_commands.h"
#include "state/iowa/iowa_files.h"
#include "students/student_values.h"

namespace iowa {
namespace {
struct Change {
  std::string code = {}, date = {}, flag = {};  // flag: "*" if there was an earlier one
};

Change entryOf(const Student& s) {
  if (s.enrollment.empty()) return {};
  return {num(lastStay(s).EntryCode), longDate(lastStay(s).EntryDate), s.enrollment.size() > 1 ? "*" : ""};
}

Change exitOf(const Student& s) {
  Change exit;
  for (const EnrollmentHistoryRecord& stay : s.enrollment)
    if (stay.ExitCode) exit = {num(stay.ExitCode), longDate(stay.ExitDate), exit.code.empty() ? "" : "*"};
  return exit;
}

template <auto Race>
std::string raceMark(const Student& s) {
  return IsYesCode(valueOf(s, Race)) ? "Y" : "_";
}

struct Column {
  const char* filedAs;
  ListColumn<Student> printed;  // without a title: only in the file
};
const Column columns[] = {
    {"QEL #", {"", 0, {}, numberOf<&Summary::StudentID, Student>}},
    {"Student Name", {"Student Name", 25, Align::Left, [](auto& s) { return FormatStudentName_Full(*s.summary); }}},
    {"State ID #", {"State ID #", 11, Align::Left, textOf<&Summary::GeneralStateID, Student>}},
    {"Hispanic", {"H", 1, Align::Left, codeOf<&Personal::EthnicityHispanic, YesNoCode, Student>, "Race-Ethnicity"}},
    {"AmericanIndian", {"I", 1, Align::Left, raceMark<&Personal::EthnicityIndian>, "Race-Ethnicity"}},
    {"Asian", {"A", 1, Align::Left, raceMark<&Personal::EthnicityAsian>, "Race-Ethnicity"}},
    {"Black", {"B", 1, Align::Left, raceMark<&Personal::EthnicityBlack>, "Race-Ethnicity"}},
    {"PacIsland", {"P", 1, Align::Left, raceMark<&Personal::EthnicityPacificIslander>, "Race-Ethnicity"}},
    {"White", {"W", 3, Align::Left, raceMark<&Personal::EthnicityWhite>, "Race-Ethnicity"}},
    {"EntryCode", {"Code", 5, Align::Left, [](auto& s) { return entryOf(s).code; }, "Entry"}},
    {"EntryDate", {"Date", 10, Align::Left, [](auto& s) { return entryOf(s).date; }, "Entry"}},
    {"EntryFlag", {"Flag", 6, Align::Left, [](auto& s) { return entryOf(s).flag; }, "Entry"}},
    {"ExitCode", {"Code", 5, Align::Left, [](auto& s) { return exitOf(s).code; }, "Exit"}},
    {"ExitDate", {"Date", 10, Align::Left, [](auto& s) { return exitOf(s).date; }, "Exit"}},
    {"ExitFlag", {"Flag", 4, Align::Left, [](auto& s) { return exitOf(s).flag; }, "Exit"}},
};

void preview(const std::vector<Student>& students) {
  std::vector<ListColumn<Student>> printed, filed;
  for (const Column& column : columns) {
    if (!column.printed.title.empty()) printed.push_back(column.printed);
    filed.push_back({.title = column.filedAs, .text = column.printed.text});
  }
  const auto writeFile = [&] {
    WriteTextFile(filed, students, "Student_Enrollment_Preview.txt", "\r", IoErrorCreatingTextFile);
  };
  TableReport<Student> report(printed, {.name = "Student Enrollment Preview",
                                        .none = "No student is included in state reporting.",
                                        .textFile = writeFile});
  report.add(students);
  report.preview();
}
}  // namespace
}  // namespace iowa

void RunEnrollmentPreview_IA() {
  if (!states::beginReport()) return;
  if (!MemList_CountInBuilding())
    return WarningBox("There are no students in the current building.  Unable to print this report.");
  const auto run = states::loadStudents(Rows::Contacts | Rows::Enrollment);
  if (!run) return;
  std::vector<states::Student> students = states::reportedStudents(*run);
  std::ranges::sort(students, SortByGradeChoice ? CompareStudents_GradeName : CompareStudents_Name, &RunStudent::slot);
  iowa::preview(students);
}
