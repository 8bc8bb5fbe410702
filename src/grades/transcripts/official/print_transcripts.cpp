#include "grades/transcripts/official/print_transcripts.h"

#include <algorithm>

#include "grades/rank/class_rank_report.h"
#include "grades/transcripts/electronic/e_transcript.h"
#include "grades/transcripts/official/official_transcript.h"
#include "grades/transcripts/official/text_files.h"
#include "platform/alerts.h"
#include "platform/ask_options.h"
#include "platform/print.h"
#include "platform/private_file.h"
#include "session/login.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/windows/seniors_without_date.h"
#include "students/windows/which_students.h"

namespace {
constexpr ItemId recordsChoice = 2701, electronicButton = 1063, iowaNote = 2506, activitiesBox = 1003,
                 commendationsBox = 1004, immunizationsBox = 1005, socialSecurityBox = 1007;
constexpr int ChangeCutoff = 4;   // in the choice of records, after the kinds of the filter
constexpr int YearsOnPaper = 12;  // before the open one

void GradeLevelCutoffDialog() {
  struct Cutoff {
    std::int16_t gradeLevel;
    bool operator==(const Cutoff&) const = default;
  } cutoff{Preferences.TranscriptGradeCutoff};
  const DlgScope dialog(553);
  if (Dlg_AskOptions<Cutoff>(
          dialog, {Field_Number(1101, &Cutoff::gradeLevel, 0, INT16_MAX, "Enter a grade level, such as 9.")}, cutoff))
    Preferences.TranscriptGradeCutoff = cutoff.gradeLevel;
}

TranscriptLineFilter rememberedFilter() {
  const int item = Preferences.TranscriptRecordsItem;
  const bool known = item >= TranscriptLineFilter::All && item < ChangeCutoff;
  return {known ? static_cast<TranscriptLineFilter::Kind>(item) : TranscriptLineFilter::All,
          Preferences.TranscriptGradeCutoff};
}

void showRecordsChoice() {
  const TranscriptLineFilter filter = rememberedFilter();
  Combo_Clear(recordsChoice);
  Combo_Append(recordsChoice, "All records");
  Combo_Append(recordsChoice, Fmt("Beginning with grade %d", filter.gradeLevel));
  Combo_Append(recordsChoice,
               Fmt("Beginning with grade %d AND earlier records that count in GCR or GPA", filter.gradeLevel));
  Combo_Append(recordsChoice, "Change Grade Level Cutoff");
  Combo_SetSelection(recordsChoice, filter.kind);
}

void chooseRecords() {
  int item = Combo_GetSelection(recordsChoice);
  if (item == ChangeCutoff) {
    GradeLevelCutoffDialog();
    item = TranscriptLineFilter::FromGradeOrCounting;
  }
  Preferences.TranscriptRecordsItem = static_cast<std::int16_t>(item);
  showRecordsChoice();
}

std::vector<Field<TranscriptIncludes>> includeFields() {
  using Includes = TranscriptIncludes;
  const auto inMinnesota = [](const Includes&) { return StateSelector == Minnesota; };
  return {Field_Check(1001, &Includes::statusGrid).when(inMinnesota),
          Field_Check(1002, &Includes::testScores),
          Field_Check(activitiesBox, &Includes::activities),
          Field_Check(commendationsBox, &Includes::commendations),
          Field_Check(immunizationsBox, &Includes::immunizations),
          Field_Check(1006, &Includes::mcaGrid).when(inMinnesota),
          Field_Check(socialSecurityBox, &Includes::socialSecurityNumber)};
}

std::optional<TranscriptOptions> PrintTranscriptsDialog(StudentSelection& selection) {
  const DlgScope dialog(259);
  WhichStudents which(UsualWhichItems, selection);
  Fields<TranscriptIncludes> fields(includeFields());
  TranscriptIncludes includes = RememberedTranscriptIncludes();
  showRecordsChoice();
  for (const ItemId item : {electronicButton, iowaNote}) DlgItem_Show(item, StateSelector == Iowa);
  DlgItem_Enable(electronicButton, MayExportETranscripts());
  DlgItem_Enable(socialSecurityBox, MayRead(Right::StudentGeneralData));
  DlgItem_Enable(activitiesBox, MayRead(Right::Activities));
  DlgItem_Enable(immunizationsBox, MayRead(Right::Health));
  which.SelectField();
  for (;;) {
    includes.socialSecurityNumber &= MayRead(Right::StudentGeneralData);
    includes.activities &= MayRead(Right::Activities);
    includes.immunizations &= MayRead(Right::Health);
    includes.commendations &= includes.activities;
    fields.Show(includes);
    DlgItem_Enable(commendationsBox, includes.activities);
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (which.Accept(hit) || !fields.Accept(hit, includes)) continue;
    if (hit == recordsChoice) chooseRecords();
    if ((hit != OK && hit != electronicButton) || !which.Complete()) continue;
    if (hit == electronicButton)
      return {{.filter = rememberedFilter(), .includes = {.testScores = true}, .electronic = true}};
    RememberTranscriptIncludes(includes);
    return {{rememberedFilter(), includes}};
  }
}

void warnIfNoTestIsChosen() {
  if (std::ranges::none_of(Preferences.TestCodeSelections, &TestCodeSelection::OnTranscript))
    WarningBox(
        "No test scores will be included, because no test is marked \"On Transcript\" on this computer.  Please mark "
        "them in Grades - Transcripts - Test Scores Selections.");
}

Printed preview(const TranscriptRun& run) {
  const PrivateFiles privately(run.options.includes.socialSecurityNumber);
  return PrintJob_Preview([&] { PrintOfficialTranscripts(run); }, {.textFile = true, .title = "Transcripts"});
}
}  // namespace

void PrintTranscriptsCommand() {
  if (!MayRead(Right::Grades)) return;
  if (!Login_IsOneSchool() && !TranscriptTables::loadForStudents()) return;  // told before any question is asked
  StudentSelection selection{.keepOrder = true};
  std::optional<TranscriptOptions> options = PrintTranscriptsDialog(selection);
  const auto rank = options ? ClassRankEndOfDialog(AskGrade::No) : std::nullopt;
  if (!rank || !RefreshMemoryList()) return;
  options->rankTerm = rank->term;
  if (options->filter.kind != TranscriptLineFilter::FromGrade) options->firstYear = CurrentSchoolYear - YearsOnPaper;
  const std::vector<int> students = SelectStudents(selection);
  const auto run = students.empty() ? std::nullopt : TranscriptRun::load(*options, students);
  if (!run || (TermEndsBy(rank->term, Term::Year) && !SeniorsWithoutGradDateDialog(students, run->rows.contacts())))
    return;
  if (options->electronic) return ExportETranscripts(*run);
  if (options->includes.testScores) warnIfNoTestIsChosen();
  if (preview(*run) != Printed::TextFile) return;
  ExportTranscriptText(*run);
  ExportTestScoresText(*run);
}

void PrintTranscriptFromWindow(int recordNumber, const StudentTranscript& shown) {
  const auto rank = ClassRankEndOfDialog(AskGrade::No);
  if (!rank) return;
  const TranscriptOptions options{
      .includes = {.socialSecurityNumber = RememberedTranscriptIncludes().socialSecurityNumber},
      .rankTerm = rank->term};
  const auto run = TranscriptRun::load(options, {recordNumber}, &shown);
  if (run && preview(*run) == Printed::TextFile) ExportTranscriptText(*run);
}
