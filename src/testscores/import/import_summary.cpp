#include "testscores/import/import_summary.h"

#include "platform/alerts.h"
#include "reports/result_list.h"

namespace testscores {
namespace {
using Lines = std::vector<std::string>;
constexpr char title[] = "Import Test Scores";

std::string criteriaOf(const TestImportContext& context) {
  constexpr const char* idKinds[] = {"Student Number", "ID Number", "Social Security Number", "State ID Number"};
  return Fmt("Matching criteria: %s%s%s%s", context.matchFirstName ? "First Name/" : "",
             context.matchLastName ? "Last Name/" : "", context.matchBirthDate ? "Birth Date/" : "",
             context.matchStudentID ? idKinds[static_cast<int>(context.idKind) - 1] : "");
}

void addList(Lines& lines, const char* heading, const Lines& entries, const std::string& beforeEach = {}) {
  lines.push_back(Fmt("%s: %zu", heading, entries.size()));
  for (const std::string& entry : entries) lines.push_back(beforeEach + entry);
}

void addLinesOfType(Lines& lines, const ResultFile& file, const Posting& posting, const TestImportContext& context) {
  using enum TestImportType;
  if (context.type == Dibels) {
    lines.push_back("Testing Date specified : " + Date_ToText(context.testingDate, true));
    lines.push_back(Fmt("Testing Year specified: %d", context.testingYear));
  }
  if (IsOfIowaTests(context.type))
    lines.push_back(
        Fmt("Students in file with grade levels out of range (not imported): %d", posting.gradeOutOfRangeCount));
  if (context.type == Nwea) addList(lines, "Unknown NWEA Tests or Goals (not imported)", posting.unknownNames);
  if (context.type == MnDsr) addList(lines, "Unknown MN Tests or Strands (not imported)", posting.unknownNames);
  if (context.type == Dibels || context.type == Nwea)
    addList(lines, "Unknown Field Names", file.unknownFieldNames, "Unknown Field Name: ");
}

Lines BuildImportSummary(const std::string& fileName, const ResultFile& file, const Posting& posting,
                         const TestImportContext& context) {
  const ImportTypeEntry& entry = EntryOf(context.type);
  Lines lines{Fmt("Type of test imported: %s", entry.name)};
  const auto addIfAny = [&](const std::string& what, std::size_t count) {
    if (count > 0) lines.push_back(Fmt("%s: %zu", what.c_str(), count));
  };
  for (std::size_t option = 0; option < entry.requested.size(); ++option)
    if (context.options[option]) lines.push_back(Fmt("Requested: %s", entry.requested[option]));
  lines.push_back("File used for import: " + fileName);
  lines.push_back(Fmt("Records in import file: %zu", file.records.size()));
  lines.push_back(criteriaOf(context));
  for (int grade = 0; const int count : posting.unmatchedByGrade)
    addIfAny(Fmt("Records with no match (Grade %d)", grade++), count);
  addIfAny("Records with unexpected date formats",
           std::ranges::count_if(file.records, [](const ResultRecord& r) { return r.unexpectedDate.has_value(); }));
  lines.push_back(Fmt("Test score records created: %d", posting.createdCount));
  lines.push_back(Fmt("Duplicate test scores (not imported): %d", posting.duplicateCount));
  addIfAny("Updated test score records", posting.updatedCount);
  addIfAny("Problems in lines of the file", file.problems.size());
  addIfAny("Students whose scores were not stored (import the file again)", posting.notStored.size());
  addLinesOfType(lines, file, posting, context);
  return lines;
}
}  // namespace

void ShowNotImportedList(const ResultFile& file, const Posting& posting) {
  ResultList list{.title = title,
                  .text = "Unable to import scores for:",
                  .printedTitle = "  Student names with scores not imported.",
                  .fileName = "ImportTestScores NotImported",
                  .rows = posting.unmatched,
                  .none = "All test results records had a matching student in your QEL database."};
  if (!posting.unmatched.empty()) list.whenShown = [] { Alert_Warning(Alert::NamesNotStudents); };
  list.rows.insert(list.rows.end(), posting.notStored.begin(), posting.notStored.end());
  for (const LineProblem& problem : file.problems)
    list.rows.push_back(
        Fmt("Line %d: %s%s", problem.line, problem.text.c_str(),
            posting.storedLines.contains(problem.line) ? "  The scores that it has were imported." : ""));
  RunResultList(list);
}

void RunImportSummary(const std::string& fileName, const ResultFile& file, const Posting& posting,
                      const TestImportContext& context) {
  RunResultList({.title = title,
                 .text = "Summary of test scores import:",
                 .printedTitle = "  Summary of test score data import.",
                 .rows = BuildImportSummary(fileName, file, posting, context)});
}
}  // namespace testscores
