#include "testscores/import/import_command.h"

#include <set>

#include "platform/alerts.h"
#include "platform/files.h"
#include "reports/date_prompt.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/ensure.h"
#include "sql/save_lock.h"
#include "testscores/import/import_dialog.h"
#include "testscores/import/import_summary.h"
#include "testscores/main_results/main_results_import.h"
#include "testscores/student_scores.h"

namespace testscores {
namespace {
bool backUpScores() {
  SqlErrorList errors;
  return SqlSucceededOrTold(SqlBackupTable(errors, names::TestScores.text()), errors, "Error creating backup.");
}

// False: the user gave no default date.
bool supplyDefaultDate(std::vector<ResultRecord>& records) {
  std::optional<Seconds1904> date;
  for (ResultRecord& record : records) {
    if (!record.unexpectedDate) continue;
    if (!date) {
      WarningBox(Fmt("Unexpected date format in ITED/ITBS import record: %s.", record.unexpectedDate->c_str()));
      if (Alert_Question(Alert::YesNo,
                         {"At least one test score import record has an unexpected test date format.  You will be "
                          "prompted to enter a default test date. Do you wish to proceed?"}) != Answer::Yes)
        return false;
      date = PromptDate({"Test Score Import",
                         "Enter the default date for test score records with unexpected date formats.",
                         {CurrentSchoolYear}},
                        Date_Now());
      if (!date) return false;
    }
    record.date = *date;
  }
  return true;
}

// None: nothing is to be imported, and the user knows.
std::optional<ResultFile> ReadTestScoreImportFile(const fs::path& path, const TestImportContext& context) {
  std::string bytes;
  if (!File_ReportOSError(File_ReadText(path, bytes))) return {};
  ResultFile file = ReadResultFile(std::move(bytes), context);
  for (const std::string& message : file.refusal) WarningBox(message);
  if (!file.refusal.empty()) return {};
  if (!file.question.empty() && Alert_Question(Alert::YesNo, {file.question}) != Answer::Yes) {
    WarningBox(file.declined);
    return {};
  }
  std::set told{LineProblem::Broken};
  for (const LineProblem& problem : file.problems)
    if (told.insert(problem.kind).second) WarningBox(problem.text);
  if (!supplyDefaultDate(file.records)) return {};
  return file;
}

std::optional<Posting> postUnderLock(const ResultFile& file, const TestImportContext& context) {
  const SaveLock lock({&names::Lock_TestScoresFile});
  if (!lock.held() || !MemList_Follow()) return {};
  return PostImportedTestScores(file.records, context);
}

void ImportTestScores(const TestImportContext& context) {
  WarningBox(
      "Make sure to use the original file sent to you by the testing company and that no changes have been made to the "
      "file's formatting.");
  const std::optional<fs::path> path = AskInputFile("Please open a test scores file:");
  const std::optional<ResultFile> file = path ? ReadTestScoreImportFile(*path, context) : std::nullopt;
  const std::optional<Posting> posting = file ? postUnderLock(*file, context) : std::nullopt;
  if (!posting) return;

  if (posting->metUnknownSsnFormat)
    WarningBox("Some test score import records exist that contain an unknown Social Security Number format.");
  ShowNotImportedList(*file, *posting);
  if (context.type == TestImportType::Nwea && !posting->unknownNames.empty())
    WarningBox(
        "Some records in the test scores file contained unknown test names. See summary list for details. Contact "
        "QEL.");
  RunImportSummary(Text_FromUtf8(path->filename().string()), *file, *posting, context);
  if (context.type == TestImportType::MnDsr && IsGradStandardsImportWanted(context.options)) {
    std::vector<MNDSRImportRec> records;
    for (const ResultRecord& record : file->records) records.push_back(*record.dsr);
    ImportMNTestsIntoGradStandards(records, context.options);
  }
}
}  // namespace
}  // namespace testscores

void ImportTestScoresCommand() {
  using namespace testscores;
  if (!MayChange(Right::Grades)) return Alert_ReadOnlyRights();
  if (!EnsureTestScoresTable()) return;
  TestImportContext context;
  for (bool first = true; ImportTestScoresDialog(context); first = false) {
    if (first && !backUpScores()) return;
    ImportTestScores(context);
  }
}
