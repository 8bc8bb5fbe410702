#include "scheduling/prerequisites/import_dialogs.h"

#include "grades/transcripts/prior_year_dialog.h"
#include "platform/alerts.h"
#include "reports/result_list.h"
#include "scheduling/prerequisites/prior_year.h"

namespace scheduling {
namespace {
constexpr const char* Title = "Importing Prerequisites from Prior Year";
constexpr std::size_t MostLines = 500;

void tellResults(const ImportedPrerequisites& imported) {
  std::vector<std::string> lines = imported.leftOut;
  if (lines.size() > MostLines) {
    lines.resize(MostLines);
    lines.push_back(Fmt("Number of records for this list exceeds %zu", MostLines));
  }
  RunResultList({.title = Title,
                 .text = "Courses and/or subgroups not imported:",
                 .printedTitle = "  Prerequisites Importer: Courses and/or subgroups not imported.",
                 .rows = std::move(lines),
                 .none = "All prerequisite records transferred."});
  RunResultList({.title = Title,
                 .text = "Summary of Prerequisites records transfer:",
                 .printedTitle = "  Summary of Prerequisites Import.",
                 .rows = {Fmt("Prerequisite course records imported: %d", imported.entriesImported),
                          Fmt("Number of prerequisite courses NOT imported: %d", imported.entriesLeftOut),
                          Fmt("Number of course prerequisite subgroups NOT created: %d", imported.groupsLeftOut)}});
}
}  // namespace

std::optional<PrerequisiteSet> ImportPrerequisitesDialogs(const TranscriptTables& tables) {
  const int year = OpenTranscriptYear();
  const std::string reminder =
      Fmt("Please make sure that your %s transcripts are up-to-date.", TranscriptYearLongText(year).c_str());
  if (Alert_Question(Alert::YesNo, {reminder}) != Answer::Yes) return {};
  const std::optional<int> priorYear = PriorYearDialog("Import Prerequisites", year);
  const std::optional<PrerequisiteSet> prior = priorYear ? LoadPrerequisites(*priorYear) : std::nullopt;
  if (!prior) return {};
  if (prior->empty()) {
    WarningBox(Fmt("No course prerequisites were defined for %s.", TranscriptYearLongText(*priorYear).c_str()));
    return {};
  }
  ImportedPrerequisites imported = ImportPrerequisitesFromPriorYear(*prior, year - *priorYear, tables);
  tellResults(imported);
  return std::move(imported.groups);
}
}  // namespace scheduling
