#include "grades/transcripts/official/transcript_run.h"

#include <algorithm>
#include <map>

#include "grades/transcripts/up_to_date/compared_year.h"
#include "platform/alerts.h"
#include "session/codes/test_codes.h"
#include "session/district_rules.h"
#include "session/ensure_tables.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "students/student_values.h"

namespace {
constexpr bool TranscriptIncludes::*remembered[] = {&TranscriptIncludes::socialSecurityNumber,
                                                    &TranscriptIncludes::testScores,
                                                    &TranscriptIncludes::statusGrid,
                                                    &TranscriptIncludes::activities,
                                                    &TranscriptIncludes::commendations,
                                                    &TranscriptIncludes::immunizations,
                                                    &TranscriptIncludes::mcaGrid};

template <class Row>
std::optional<std::vector<Row>> readAll(TableName& table, Rc (*fetch)(SqlErrorList&, std::vector<Row>&)) {
  if (!SqlEnsureTableExists(table)) return {};
  SqlErrorList errors;
  std::vector<Row> rows;
  if (!SqlSucceededOrTold(fetch(errors, rows), errors, "")) return {};
  return rows;
}

template <class Row>
ByStuRefNum<Row> byStudent(std::vector<Row> rows) {
  ByStuRefNum<Row> students;
  for (Row& row : rows) students[row.StuRefNum].push_back(std::move(row));
  return students;
}

template <class Row>
std::span<const Row> rowsOf(const ByStuRefNum<Row>& students, const RunStudent& student) {
  const auto found = students.find(student.summary->StuRefNum);
  return found == students.end() ? std::span<const Row>() : found->second;
}

// The codes of the tests that this workstation puts on transcripts, each with its index in TestCodes.
std::map<std::string_view, std::ptrdiff_t> testsOnTranscripts() {
  std::map<std::string_view, std::ptrdiff_t> places;
  for (const TestCodeSelection& selection : Preferences.TestCodeSelections) {
    if (!selection.OnTranscript) continue;
    const TestCodeEntry* test = FindTestCode(selection.Code);
    places[selection.Code] = test ? test - TestCodes.data() : -1;
  }
  return places;
}

void dropWhatIsNotOffered(TranscriptIncludes& includes) {
  includes.statusGrid &= StateSelector == Minnesota;
  includes.mcaGrid &= StateSelector == Minnesota;
  includes.socialSecurityNumber &= MayRead(Right::StudentGeneralData);
  includes.activities &= MayRead(Right::Activities);
  includes.immunizations &= MayRead(Right::Health);
}
}  // namespace

TranscriptIncludes RememberedTranscriptIncludes() {
  TranscriptIncludes includes;
  for (std::size_t n = 0; const auto member : remembered) includes.*member = Preferences.TranscriptInclude[n++];
  return includes;
}

void RememberTranscriptIncludes(const TranscriptIncludes& includes) {
  for (std::size_t n = 0; const auto member : remembered) Preferences.TranscriptInclude[n++] = includes.*member;
}

TranscriptRun::TranscriptRun(const TranscriptOptions& chosen, std::vector<int> whose, TranscriptTables catalogues,
                             StudentRun everybody, StudentTranscripts transcripts)
    : options(chosen),
      students(std::move(whose)),
      tables(std::move(catalogues)),
      rows(std::move(everybody)),
      ranks(ComputeClassRank(rows, options.rankTerm)),
      transcripts_(std::move(transcripts)) {}

std::optional<TranscriptRun> TranscriptRun::load(TranscriptOptions options, std::vector<int> students,
                                                 const StudentTranscript* shown) {
  if (!MayRead(Right::Grades) || !LoadGradingTables()) return {};
  dropWhatIsNotOffered(options.includes);
  std::optional<TranscriptTables> tables = TranscriptTables::loadForStudents();
  if (!tables) return {};
  unsigned wanted = Rows::Schedules | Rows::Contacts;
  if (District_IsInSouthDakota()) wanted |= Rows::General;
  if (options.electronic) wanted |= Rows::General | Rows::Attendance | Rows::Enrollment | Rows::Lunch;
  std::optional<StudentRun> rows;
  std::optional<StudentTranscripts> transcripts;
  {
    const OneMoment together;
    rows = StudentRun::load(wanted);
    if (rows) transcripts = StudentTranscripts::loadRecords(*tables, students);
  }
  if (!transcripts) return {};
  if (shown) transcripts->put(*shown);
  transcripts::TellOfOtherGrades(*tables, *transcripts, *rows, students);

  TranscriptRun run(options, std::move(students), std::move(*tables), std::move(*rows), std::move(*transcripts));
  const TranscriptIncludes& includes = options.includes;
  if (includes.testScores && !run.readScores()) return {};
  if ((includes.statusGrid || includes.mcaGrid) && !run.readResults()) return {};
  if (includes.activities && !run.readActivities()) return {};
  if (includes.immunizations && !run.readImmunizations()) return {};
  return run;
}

bool TranscriptRun::readScores() {
  auto all = readAll(names::TestScores, SqlFetchAll_TestScores);
  if (!all) return false;
  const auto places = testsOnTranscripts();
  std::erase_if(*all, [&](const TestScoreRec& score) { return !places.contains(score.Test); });
  std::ranges::stable_sort(
      *all, {}, [&](const TestScoreRec& score) { return std::pair(places.at(score.Test), -std::int64_t{score.Date}); });
  scores_ = byStudent(std::move(*all));
  return true;
}

bool TranscriptRun::readResults() {
  auto all = readAll(names::Standards_Basic, SqlFetchAll_Standards_Basic);
  if (!all) {
    if (options.includes.mcaGrid) return false;
    WarningBox(
        "An error occurred while initializing grad standards. The transcripts will not display any Basic Standards "
        "test results.");
    options.includes.statusGrid = false;
    return true;
  }
  std::ranges::stable_sort(*all, {}, [](const StandardsBasicRow& result) {
    return std::pair(std::string_view("RM").find(result.BasicTest), result.TestDate);
  });
  results_ = byStudent(std::move(*all));
  return true;
}

bool TranscriptRun::readActivities() {
  auto definitions = ActivityDefs::load();
  auto special = definitions ? GetCommendationDefs() : std::nullopt;
  auto all = special ? ReadAllStudentActivities() : std::nullopt;
  if (!all) return false;
  activityDefs = std::move(*definitions);
  commendations = std::move(*special);
  std::erase_if(*all, [&](const StudentActivityRec& record) {
    return Num_FromText(Str_Trim(record.Grade)) < options.filter.gradeLevel;
  });
  activities_ = byStudent(std::move(*all));
  for (auto& [student, records] : activities_) SortStudentActivities(records, activityDefs);
  return true;
}

bool TranscriptRun::readImmunizations() {
  auto all = readAll(names::Immunizations, SqlFetchAll_Immunizations);
  if (all) immunizations_ = byStudent(std::move(*all));
  return all.has_value();
}

const StudentTranscript& TranscriptRun::transcriptOf(const RunStudent& student) const {
  return transcripts_.of(student.summary->StuRefNum);
}

std::vector<TranscriptLine> TranscriptRun::linesOf(const RunStudent& student) const {
  std::vector<TranscriptLine> lines = transcriptOf(student).lines;
  std::erase_if(lines, [&](const TranscriptLine& line) { return !options.filter.passes(tables, line); });
  return lines;
}

std::span<const TestScoreRec> TranscriptRun::scoresOf(const RunStudent& student) const {
  return rowsOf(scores_, student);
}
std::span<const StandardsBasicRow> TranscriptRun::resultsOf(const RunStudent& student) const {
  return rowsOf(results_, student);
}
std::span<const StudentActivityRec> TranscriptRun::activitiesOf(const RunStudent& student) const {
  return rowsOf(activities_, student);
}
std::span<const ImmunizationRec> TranscriptRun::immunizationsOf(const RunStudent& student) const {
  return rowsOf(immunizations_, student);
}
