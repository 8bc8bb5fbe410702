#include "discipline/reports/student_report.h"

#include "discipline/reports/report_parts.h"
#include "discipline/reports/student_report_files.h"
#include "session/preferences.h"
#include "session/student_index.h"
#include "students/contact_kinds.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"
#include "students/windows/which_students.h"

namespace discipline {
namespace {
bool DisciplineStudentReportDialog(StudentSelection& selection, StudentReport& report) {
  constexpr int form = 182;
  constexpr ItemId allDates = 2401, printComments = 1001;
  constexpr WhichItems whichItems{.kinds = 2403,
                                  .from = 1104,
                                  .to = 1105,
                                  .pickUp = 1106,
                                  .find = 1101,
                                  .students = 2601,
                                  .chosen = 2602,
                                  .add = 1061,
                                  .remove = 1062};
  const DlgScope dialog(form);
  WhichStudents students(whichItems, selection);
  PeriodItems dates(allDates);
  DlgItem_SetCheck(printComments, report.comments);
  DlgItem_SelectText(whichItems.find);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (dates.accept(hit) && !students.Accept(hit) && hit == OK && students.Complete()) break;
  }
  report.period = dates.period();
  report.comments = DlgItem_GetCheck(printComments);
  return true;
}

bool loadStudents(const std::vector<int>& selected, StudentReport& report) {
  const OneMoment together;
  const std::optional<StudentRun> run = StudentRun::load(Rows::Contacts);
  std::optional<RecordsByStudent> records = run ? LoadRecordsByStudent(report.period.query()) : std::nullopt;
  if (!records) return false;
  for (const int slot : selected) {
    const StudentSummaryRecord& summary = *run->at(slot).summary;
    const auto found = records->find(summary.StuRefNum);
    if (found == records->end() || !IsActiveGradeStudentInBuilding(summary)) continue;
    StudentReport::Student student{summary, Fmt("%2s", GradeLevelText(summary).c_str()), {}, std::move(found->second)};
    for (const FoundContact& link : contactsOf(run->contacts(), summary.StuRefNum, PrimaryForReports))
      student.contacts.push_back(link.contact);
    report.students.push_back(std::move(student));
  }
  return true;
}

std::vector<ReportLine> titlesOf(const StudentReport::Student& student, const DisciplinePeriod& period) {
  constexpr int contactColumn = 7, nameColumn = 18;
  std::vector<ReportLine> titles{{{Fmt("Stu # %d", student.summary.StudentID)},
                                  {FormatStudentName_LastFirst(student.summary), nameColumn, Align::Left, Bold},
                                  {"Grade " + student.gradeText, ConsequenceColumn}}};
  for (const ContactRecord& contact : student.contacts)
    titles.push_back({{FormatContactName(contact), contactColumn},
                      {"Phone: " + GetContactPhoneOfKind(contact, HomePhone), ConsequenceColumn}});
  titles.insert(titles.end(), {" ", ReportLine(period.includedText("Violations"), NumberColumn), " ",
                               ReportLine("#", NumberColumn, Align::Right)});
  return titles;
}

void PrintDisciplineStudentReport(const StudentReport& data) {
  Report report({.name = "Discipline Student Report",
                 .textFile = [&] { ExportDisciplineStudentText(data); },
                 .htmlFile = [&] { ExportDisciplineStudentHtml(data); }});
  for (const StudentReport::Student& student : data.students) {
    report.newPage(titlesOf(student, data.period));
    for (int number = 1; const DisciplineRec& record : student.records)
      AddRecord(report, record, number++, data.codes, {.comments = data.comments});
  }
  report.preview();
}
}  // namespace
}  // namespace discipline

void RunDisciplineStudentReport() {
  using namespace discipline;
  const std::optional<DisciplineCodeTables> codes = OpenDiscipline();
  if (!codes) return;
  StudentReport report{.codes = *codes, .comments = Preferences.DisciplinePrintComments != 0};
  StudentSelection selection{.by = PickBy::Chosen};
  if (!DisciplineStudentReportDialog(selection, report)) return;
  selection.members = !Dlg_Event().alt;
  Preferences.DisciplinePrintComments = report.comments;
  const std::vector<int> selected = SelectStudents(selection);
  if (selected.empty() || !loadStudents(selected, report)) return;
  if (report.students.empty()) return WarningBox("The selected students have no discipline records for these dates.");
  PrintDisciplineStudentReport(report);
}
