#include "grades/midterm/midterm_cards.h"

#include "grades/comments/teacher_comments.h"
#include "grades/report_cards/card_messages.h"
#include "grades/report_cards/card_run.h"
#include "grades/report_cards/card_sheet.h"
#include "grades/report_cards/format_options.h"
#include "grades/report_cards/messages_dialog.h"
#include "grades/report_cards/period_and_students.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/dialogs.h"
#include "platform/progress.h"
#include "reports/unreached.h"
#include "session/preferences.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace grades {
namespace {
struct MidtermReportOptions : PeriodAndStudents {
  int formHeight = FormHeight::Short;
  ReportCardMessagesRec messages{};
};

bool MidtermReportCardsDialog(MidtermReportOptions& options) {
  constexpr ItemId firstHeight = 2401, editMessages = 1061;
  StoredMessages messages;
  if (!messages.read(options.messages)) return false;
  const DlgScope dialog(221);
  PeriodAndStudentsItems choice({.popup = 2703, .firstRadio = 2410},
                                {.kinds = 2406,
                                 .from = 1102,
                                 .to = 1103,
                                 .pickUp = 1104,
                                 .find = 1105,
                                 .students = 2601,
                                 .chosen = 2602,
                                 .add = 1062,
                                 .remove = 1063},
                                options);
  Radio_Check(firstHeight, std::clamp<int>(options.formHeight, FormHeight::Short, FormHeight::WithAddress));
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    choice.Accept(hit);
    if (hit == Cancel) return false;
    if (hit == OK && choice.Complete()) break;
    if (hit != editMessages || !messages.read(options.messages)) continue;
    ChooseReportCardMessages(options.messages, "Midterm Reports");
    messages.save(options.messages);
  }
  options.formHeight = Radio_Get(firstHeight, FormHeight::WithAddress);
  return messages.read(options.messages);
}

struct MidtermReport {
  const StudentSummaryRecord& student;
  ContactRecord addressee;
  std::vector<CardLine> lines;
};

// False: some courses had no room.
bool BuildMidtermReport(const MidtermReport& report, const MidtermReportOptions& options, const CardSheet& sheet) {
  const StudentSummaryRecord& student = report.student;
  const int titleColumn = sheet.place(LastGradePlace), numberEdge = sheet.left() + across(2.1);
  drawFitted(sheet.left(), titleColumn - sheet.left() - PrintJob.charWidth,
             Fmt("%-21s     %s", DistrictNameText.c_str(), CardDateText().c_str()));
  ReportText_At(titleColumn, Align::Left, Fmt("Midterm Report for %s", TermNames[options.term()]));
  sheet.nextLine();

  const std::string number = Fmt("%9d", student.StudentID);
  drawFitted(sheet.left(), numberEdge - sheet.left() - Text_PixelWidth(number) - PrintJob.charWidth / 2,
             FormatStudentName_LastFirst(student), Bold);
  ReportText_At(numberEdge, Align::Right, number);
  sheet.nextLine();
  ReportText_At(sheet.left(), Align::Left, "Grade " + GradeLevelText(student));
  sheet.nextLine();
  sheet.nextLine();

  const bool whole =
      sheet.drawGrids(report.lines, midtermHeadings, student.Homeroom ? "Adv - " + AdvisorText(student) : "");
  sheet.drawMessages(MessagesForGrade(options.messages, student.Grade));
  if (options.formHeight == FormHeight::WithAddress) drawAddress(report.addressee);
  return whole;
}

void PrintMidtermReports(const MidtermReportOptions& options) {
  const std::vector<int> students = SelectStudents(options.students, "No students match the selection criteria.");
  if (students.empty()) return;
  std::optional<Progress> progress(std::in_place, "Preparing midterm reports...", static_cast<int>(students.size()),
                                   true);
  const std::optional<StudentRun> run = StudentRun::load(Rows::Schedules | Rows::Contacts);
  if (!run) return;
  std::vector<MidtermReport> reports;
  for (int done = 0; const int recordNumber : students) {
    if (!progress->Set(done++)) return;
    const RunStudent student = run->at(recordNumber);
    const std::vector<CardLine> lines = cardLines(*student.grades, options.term(), CardGrades::Midterm);
    for (const ContactRecord& addressee : AddresseesOf(run->contacts(), student.summary->StuRefNum))
      reports.push_back({*student.summary, addressee, lines});
  }
  progress.reset();

  const CardPaper paper{options.formHeight};
  const auto draw = [&](int n, CardSheet& sheet) { return BuildMidtermReport(reports[n], options, sheet); };
  std::vector<FormOfStudent> forms;
  for (const MidtermReport& report : reports)
    forms.push_back({FormatStudentName_LastFirst(report.student), report.lines});
  warnOfLostCourses(paper, forms, draw);
  const Printed printed = PrintJob_Preview([&] { CardSheet::drawForms(paper, static_cast<int>(reports.size()), draw); },
                                           {.setup = paper.setup(), .title = "Midterm Report Cards"});
  if (options.formHeight == FormHeight::WithAddress)
    PreviewUnreached(printed, "Midterm Report Cards", AddresseesOf(*run, students));
}
}  // namespace
}  // namespace grades

void RunMidtermReportCards() {
  using namespace grades;
  MidtermReportOptions options{{ChosenPeriod::remembered()}, Preferences.FormHeight};
  if (!MidtermReportCardsDialog(options)) return;
  if (!LoadForCourseReport() || !ReadGradeNames() || !LoadStudentComments()) return;
  options.remember();
  Preferences.FormHeight = static_cast<std::int16_t>(options.formHeight);
  PrintMidtermReports(options);
}
