#include "grades/transcripts/transcript_tables.h"

#include <algorithm>

#include "platform/alerts.h"
#include "session/course_table.h"
#include "session/ensure_tables.h"
#include "session/login.h"

namespace {
template <class Row>
using ByYearAndNumber = std::map<int, std::vector<std::optional<Row>>>;

template <class Row>
const Row* find(const ByYearAndNumber<Row>& rows, int year, int number) {
  const auto ofYear = rows.find(year);
  if (ofYear == rows.end() || number < 0 || number >= std::ssize(ofYear->second)) return nullptr;
  const std::optional<Row>& row = ofYear->second[static_cast<std::size_t>(number)];
  return row ? &*row : nullptr;
}

// Allocates a year's entries together, so that pointers to them stay valid.
template <class Row>
void store(ByYearAndNumber<Row>& rows, int places, int number, const Row& row) {
  if (number < 0 || number >= places) return;
  rows.try_emplace(row.Year, places).first->second[static_cast<std::size_t>(number)] = row;
}

constexpr int GradesOnAScale = 100, Scales = 3;

void tellWhoKeepsTranscripts() {
  WarningBox(
      "Each building keeps its own transcripts.  Please open the students' building with File > Switch Databases.");
}
}  // namespace

int OpenTranscriptYear() { return CurrentSchoolYear + 1; }
std::string TranscriptYearText(int year) { return Fmt("%02d-%02d", (year + 99) % 100, year % 100); }
std::string TranscriptYearLongText(int year) { return Fmt("%d-%d", year - 1, year); }

bool EnsureTranscriptTables() {
  const auto tables = {&names::Transcript_Students, &names::Transcript_Courses, &names::Transcript_Carnegie,
                       &names::Transcript_Grades, &names::Transcript_Base};
  return std::ranges::all_of(tables, [](TableName* table) { return SqlEnsureTableExists(*table) != 0; });
}

void TellToBringUpToDate(const char* what) {
  if (!Login_IsOneSchool()) return tellWhoKeepsTranscripts();
  const std::string year = TranscriptYearText(OpenTranscriptYear());
  WarningBox(
      Fmt("No %s Transcript %s exist yet.  Please use 'Bring %s Up To Date'.", year.c_str(), what, year.c_str()));
}

std::optional<TranscriptTables> TranscriptTables::load() {
  return EnsureTranscriptTables() ? TranscriptTables({}, {}).latest() : std::nullopt;
}

std::optional<TranscriptTables> TranscriptTables::latest() const {
  SqlErrorList errors;
  std::string state;  // read first: changes made in the meantime are found next time
  std::vector<TranscriptGrade> grades;
  std::vector<TranscriptCourse> courses;
  Rc rc = SqlFetchState_Transcript_Catalogues(errors, state);
  if (SqlSucceeded(rc) && state == state_) return *this;
  if (SqlSucceeded(rc)) rc = SqlFetchByYear_Transcript_Grades(errors, 0, grades);
  if (SqlSucceeded(rc)) rc = SqlFetchByYear_Transcript_Courses(errors, 0, courses);
  if (!SqlSucceededOrTold(rc, errors, "There was a problem reading a Course Transcript record.")) return {};
  TranscriptTables read(courses, grades);
  read.warnedOf_ = warnedOf_;
  read.state_ = state;
  return read;
}

std::optional<TranscriptTables> TranscriptTables::loadForStudents() {
  std::optional<TranscriptTables> tables = load();
  if (!tables || !tables->courses_.empty() || Login_IsOneSchool()) return tables;
  tellWhoKeepsTranscripts();
  return {};
}

TranscriptTables::TranscriptTables(std::span<const TranscriptCourse> courses, std::span<const TranscriptGrade> grades) {
  for (const TranscriptCourse& course : courses) put(course);
  for (const TranscriptGrade& grade : grades) put(grade);
}

void TranscriptTables::put(const TranscriptCourse& course) {
  store(courses_, HighestTranscriptCourse + 1, course.CourseNum, course);
}
void TranscriptTables::put(const TranscriptGrade& grade) {
  store(grades_, GradesOnAScale * Scales, grade.GradeNumber, grade);
}

bool TranscriptTables::hasYear(int year) const { return courses_.contains(year); }
const TranscriptCourse* TranscriptTables::course(int year, int number) const { return find(courses_, year, number); }

const TranscriptGrade* TranscriptTables::grade(int year, int number, int scale) const {
  const bool ownScale = scale == GradingScale::Raised || scale == GradingScale::Lowered;
  return find(grades_, year, ownScale ? number + scale * GradesOnAScale : number);
}

std::vector<int> TranscriptTables::coursesByName(int year) const {
  std::vector<int> numbers;
  for (int number = 1; number <= HighestTranscriptCourse; ++number)
    if (course(year, number)) numbers.push_back(number);
  std::ranges::stable_sort(numbers, [&](int a, int b) {
    return Str_CompareNoCase(course(year, a)->CourseName, course(year, b)->CourseName) < 0;
  });
  return numbers;
}

void TranscriptTables::warnOfMissingYears(std::span<const TranscriptLine> lines) const {
  for (const TranscriptLine& line : lines)
    if (!hasYear(line.Year) && warnedOf_.insert(line.Year).second)
      WarningBox("There are currently no courses for the " + TranscriptYearText(line.Year) + " school year.");
}

std::optional<TranscriptCarnegie> ReadCarnegieSettings() {
  SqlErrorList errors;
  TranscriptCarnegie settings;
  if (SqlSucceeded(SqlFetchFirst_Transcript_Carnegie(errors, settings))) return settings;
  DisplaySqlError("Error reading Transcript Course record.", errors);
  return {};
}
