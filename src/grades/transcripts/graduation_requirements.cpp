#include "grades/transcripts/graduation_requirements.h"

#include "platform/alerts.h"
#include "session/ensure_tables.h"
#include "sql/ensure.h"
#include "sql/locks.h"
#include "sql/tables/Sql_DefinitionTexts.h"

namespace {
enum Field : std::size_t { Id, Name, GradCredits, AreaCredits, GroupNumber, GroupCredits, FirstCourse };
constexpr std::size_t coursePlaces = 300;

// Each class has a table in the school year in which it graduates.
std::string tableOf(int gradYear) { return names::CreditRequirements.made(gradYear - 1, 0); }

std::string oneField(std::string_view text) {
  std::string field(text);
  std::ranges::replace_if(
      field, [](char c) { return c == '\t' || c == '\r' || c == '\n'; }, ' ');
  return field;
}

int creditsOf(std::string_view text) { return static_cast<int>(Num_FromDecimal(text, 3, true).value_or(0)); }

CourseGroup groupOf(const std::vector<std::string>& fields) {
  CourseGroup group{.credits = creditsOf(fields[GroupCredits])};
  const std::size_t end = std::min(fields.size(), FirstCourse + 2 * coursePlaces);
  for (std::size_t at = FirstCourse; at + 1 < end; at += 2)
    if (const int course = Num_FromText(fields[at])) group.courses.push_back({course, Num_FromText(fields[at + 1])});
  return group;
}

Rc fetchText(SqlErrorList& errors, int gradYear, std::string& text) {
  const TableName::Switch ofThatYear(names::CreditRequirements, tableOf(gradYear));
  bool exists = false, hasRows = false;
  if (const Rc rc = SqlFindTable(errors, tableOf(gradYear), exists); !SqlSucceeded(rc) || !exists) return rc;
  const Rc rc = SqlFetch_CreditRequirements(errors, text);
  return SqlIsNoData(rc) && TableHasRows(tableOf(gradYear), hasRows) && !hasRows ? Rc{0} : rc;
}
}  // namespace

int GraduationYearOfGrade(int grade) { return CurrentSchoolYear + 13 - grade; }

std::vector<std::string> GraduationYearTexts() {
  std::vector<std::string> years;
  for (int n = 0; n < GraduationYearsOffered; ++n) years.push_back(std::to_string(OpenTranscriptYear() + n));
  return years;
}

std::string GradCredReqText(const GraduationRequirements& requirements) {
  std::string text;
  for (const SubjectArea& area : requirements.areas)
    for (int number = 1; const CourseGroup& group : area.groups) {
      text += Fmt("%s\t%s\t%.3f\t%.3f\t%d\t%.3f", oneField(area.id).c_str(), oneField(area.name).c_str(),
                  requirements.gradCredits / 1000.0, area.credits / 1000.0, number++, group.credits / 1000.0);
      std::vector<CourseOfYear> places = group.courses;
      places.resize(coursePlaces);
      for (const auto& [course, year] : places) text += Fmt("\t%d\t%d", course, year);
      text += '\r';
    }
  return text;
}

std::optional<GraduationRequirements> ParseGradCredReqText(int gradYear, std::string_view text) {
  GraduationRequirements requirements{gradYear};
  std::vector<std::string> lines = Str_Split(text, '\r');
  if (lines.back().empty()) lines.pop_back();
  for (const std::string& line : lines) {
    const std::vector<std::string> fields = Str_Split(line, '\t');
    if (fields.size() < FirstCourse) return {};
    requirements.gradCredits = creditsOf(fields[GradCredits]);
    const SubjectArea read{fields[Id], fields[Name], creditsOf(fields[AreaCredits]), {groupOf(fields)}};
    const auto known = std::ranges::find(requirements.areas, read.id, &SubjectArea::id);
    if (known == requirements.areas.end())
      requirements.areas.push_back(read);
    else
      known->groups.push_back(read.groups.front());
  }
  return requirements;
}

std::optional<GraduationRequirements> LoadGradCredReqs(int gradYear) {
  SqlErrorList errors;
  std::string text;
  if (!SqlSucceededOrTold(fetchText(errors, gradYear, text), errors,
                          "An error occurred getting the list of Subject Areas/CreditRequirements.", SqlTextAlone))
    return {};
  std::optional<GraduationRequirements> requirements = ParseGradCredReqText(gradYear, text);
  if (!requirements) WarningBox("There was a problem parsing the gradCredReq file.  Please contact QEL.");
  return requirements;
}

bool SaveGradCredReqs(const GraduationRequirements& requirements) {
  if (!SqlEnsureTableExists(names::CreditRequirements, requirements.gradYear - 1)) return false;
  const TableName::Switch ofThatYear(names::CreditRequirements, tableOf(requirements.gradYear));
  SqlErrorList errors;
  return SqlSucceededOrTold(SqlUpdate_CreditRequirements(errors, GradCredReqText(requirements)), errors,
                            "The credit requirements could not be saved.");
}

Rc SqlLockGradCredReqs(SqlErrorList& errors, int gradYear) {
  const TableName::Switch ofThatYear(names::CreditRequirements, tableOf(gradYear));
  return SqlLockAllRows(errors, names::CreditRequirements);
}
