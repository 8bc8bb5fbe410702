#include "grades/summary_labels/summary_labels.h"

#include <algorithm>
#include <unordered_map>

#include "grades/report_cards/ending_days_dialog.h"
#include "grades/report_cards/format_options.h"
#include "grades/report_cards/period_and_students.h"
#include "grades/summary_labels/label_page.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/dialogs.h"
#include "platform/progress.h"
#include "session/preferences.h"
#include "staff/teachers_rooms.h"
#include "students/records/grad_standards.h"
#include "students/windows/seniors_without_date.h"

namespace grades {
namespace {
struct SummaryLabelOptions : PeriodAndStudents {
  bool printAttendance = true;
  EndingDayNumbers endingDays{};
};

bool SummaryLabelsDialog(SummaryLabelOptions& options) {
  constexpr ItemId printAttendance = 1001;
  const DlgScope dialog(164);
  PeriodAndStudentsItems choice({.popup = 2701, .firstRadio = 2405}, UsualWhichItems, options);
  DlgItem_SetCheck(printAttendance, options.printAttendance);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    options.students.members = !Dlg_Event().alt;
    choice.Accept(hit);
    if (hit == Cancel) return false;
    if (hit == OK && choice.Complete()) break;
  }
  options.printAttendance = DlgItem_GetCheck(printAttendance);
  return true;
}

bool addGradStatus(std::vector<SummaryLabel>& labels) {
  const auto hasStatus = [](const SummaryLabel& label) { return IsGradStatusGrade(label.student->Grade); };
  if (std::ranges::none_of(labels, hasStatus)) return true;
  if (!LoadGradStandardsInfo()) return false;
  SqlErrorList e;
  std::vector<StandardsBasicRow> rows;
  const bool read = SqlSucceededOrTold(SqlFetchAll_Standards_Basic(e, rows), e, "Unable to read the GRAD results.");
  std::unordered_map<std::uint32_t, std::vector<StandardsBasicRow>> tests;
  for (const StandardsBasicRow& row : rows) tests[row.StuRefNum].push_back(row);
  for (SummaryLabel& label : labels)
    if (hasStatus(label)) label.gradStatus = gradStatusLine(read ? &tests[label.student->StuRefNum] : nullptr);
  return true;
}

std::optional<StudentRun> loadRows(const SummaryLabelOptions& options) {
  const Progress progress("Preparing summary labels...", 1);
  if (options.printAttendance && !LoadSpecialAttAllGrades()) return {};
  return StudentRun::load(Rows::Schedules | Rows::Contacts | (options.printAttendance ? Rows::Attendance : 0u));
}

std::vector<SummaryLabel> labelsOf(std::span<const int> students, const StudentRun& run,
                                   const SummaryLabelOptions& options) {
  const ClassRanks ranks = ComputeClassRank(run, options.term());
  const AttendanceTally tally({.days = {0, EndingDayOfTerm(options.endingDays, options.term()) - 1}},
                              [&](int recordNumber) { return run.at(recordNumber).attendance; });
  std::vector<SummaryLabel> labels;
  for (const int recordNumber : students) {
    const RunStudent student = run.at(recordNumber);
    SummaryLabel& label = labels.emplace_back(summaryLabelOf(student, options.term()));
    label.rank = ranks.of(recordNumber);
    if (!options.printAttendance) continue;
    if (const std::optional<StudentFigures> figures = tally.student(recordNumber)) label.attendance = figures->values;
  }
  return labels;
}

void PrintSummaryLabels(std::span<const int> students, const SummaryLabelOptions& options) {
  LabelPaper paper;
  if (options.printAttendance && ReadRCFormatOptions())
    paper.excusedTardies = CurrentRCFormatOptions().IncludeExcusedTardies;
  const std::optional<StudentRun> run = loadRows(options);
  if (!run) return;
  if (TermEndsBy(options.term(), Term::Year) && !SeniorsWithoutGradDateDialog(students, run->contacts())) return;
  std::vector<SummaryLabel> labels = labelsOf(students, *run, options);
  if (!addGradStatus(labels)) return;

  const std::optional<int> start = PickFormType(summaryLabelSheet(), Preferences.LabelFormType, true);
  if (!start) return;
  paper.form = Preferences.LabelFormType;
  paper.start = *start;
  PrintJob_Preview([&] { drawSummaryLabels(labels, paper); }, {.setup = paper.setup(), .title = "Summary Labels"});
}
}  // namespace
}  // namespace grades

void RunSummaryLabels() {
  using namespace grades;
  SummaryLabelOptions options{{ChosenPeriod::remembered()}, Preferences.SummaryLabelsPrintAttendance != 0};
  if (!SummaryLabelsDialog(options) || !LoadForCourseReport() || !ReadGradeNames()) return;
  if (!ReadEndingDays(options.endingDays)) return;
  options.remember();
  Preferences.SummaryLabelsPrintAttendance = options.printAttendance;
  if (options.printAttendance && !CheckEndingDays(options.term(), options.endingDays)) return;
  const std::vector<int> students = SelectStudents(options.students);
  if (!students.empty()) PrintSummaryLabels(students, options);
}
