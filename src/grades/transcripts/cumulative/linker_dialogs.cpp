#include "grades/transcripts/cumulative/linker_dialogs.h"

#include <algorithm>

#include "grades/transcripts/cumulative/cumulative_link.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "sql/save_lock.h"
#include "students/student_values.h"

namespace {
constexpr ItemId reportButton = 1061, firstResolution = 2401;
constexpr double ListedFrom = 0.005;  // smallest difference

enum class Resolution { TranscriptValues = 1, PreviousValues };

constexpr struct {
  const char* title;
  float CarriedFigures::*member;
  ItemId count;
} figures[] = {{"Earned", &CarriedFigures::earned, 2501},
               {"Attempted", &CarriedFigures::attempted, 2502},
               {"Grade Points", &CarriedFigures::points, 2503}};

void PrintTransCumExceptions(const std::vector<StudentTotals>& students) {
  std::vector<ListColumn<StudentTotals>> columns{
      {"", 26, Align::Left,
       [](const StudentTotals& student) { return FormatStudentName_LastFirst(MemoryList[student.recordNumber]); }}};
  for (const auto& [group, side] :
       {std::pair{"PREVIOUS", &StudentTotals::previous}, {"TRANSCRIPT", &StudentTotals::transcript}})
    for (const auto& figure : figures)
      columns.push_back(
          {figure.title, 12, Align::Right,
           [side, figure](const StudentTotals& student) { return Fmt("%.3f", student.*side.*figure.member); }, group});
  TableReport<StudentTotals> report(
      columns, {.name = "Trans/Cum Exceptions List", .none = "No student's figures differ by more than 0.005."});
  for (const StudentTotals& student : students)
    if (student.differ(ListedFrom)) report.add(student);
  report.preview();
}

std::optional<Resolution> ResolveCreditDifferencesDialog() {
  const DlgScope dialog(267);
  Radio_Check(firstResolution, static_cast<int>(Resolution::TranscriptValues));
  if (!Win_Asks(dialog)) return {};
  return static_cast<Resolution>(Radio_Get(firstResolution, 2));
}

std::optional<Resolution> DiscrepancySummaryDialog(const std::vector<StudentTotals>& students) {
  const DlgScope dialog(266);
  for (const auto& figure : figures) {
    const auto differs = [&](const StudentTotals& student) {
      return FigureDiffers(student.previous.*figure.member, student.transcript.*figure.member);
    };
    DlgItem_SetTextNoFocus(figure.count, std::to_string(std::ranges::count_if(students, differs)));
  }
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == reportButton) PrintTransCumExceptions(students);
    if (hit == OK) return ResolveCreditDifferencesDialog();
    if (hit == Cancel) return {};
  }
}

std::optional<std::vector<StudentTotals>> compare(const TranscriptTables& tables) {
  Progress progress("Generating Transcript Totals...", 1);
  progress.Set(0);
  return CompareStudentTotals(tables);
}
}  // namespace

bool VerifyTranscriptReadinessDialog() { return Win_Asks(DlgScope(265)); }

bool GenerateTranscriptTotals() {
  const auto tables = TranscriptTables::load();
  const auto students = tables && RefreshMemoryList() ? compare(*tables) : std::nullopt;
  if (!students) return false;
  if (std::ranges::all_of(*students, [](const StudentTotals& one) { return one.previous == CarriedFigures{}; })) {
    if (!UpdateCumsFromTranscripts(*tables)) return false;
    WarningBox("Transcript Linker was enabled using transcript values.");
    return true;
  }
  if (std::ranges::none_of(*students, [](const StudentTotals& one) { return one.differ(); })) {
    WarningBox("Transcript Linker was enabled.");
    return true;
  }
  const std::optional<Resolution> resolution = DiscrepancySummaryDialog(*students);
  if (!resolution) return false;
  std::optional<SaveLock> lock;
  if (resolution == Resolution::PreviousValues && !lock.emplace(LockedSubjects{&names::Lock_Transcript}).held())
    return false;
  const auto latest = TranscriptTables::load();  // the dialogs may have been open for long
  return latest && (lock ? UpdateTranscriptBasesFromCums(*latest) : UpdateCumsFromTranscripts(*latest));
}

bool ConfirmUndoTranscriptLinker() { return Alert_Question(Alert::UndoTranscriptLinker) == Answer::Yes; }
