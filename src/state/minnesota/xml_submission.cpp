#include "state/minnesota/xml_submission.h"

#include "reports/file_layout.h"
#include "session/session.h"
#include "state/minnesota/marss_values.h"

namespace minnesota {
namespace {
constexpr std::size_t mostIssues = 100, idLength = 13;

struct Unit {};
constexpr XmlLine<Unit> header[] = {
    {"Header"},
    {"OrganizationID"},
    {"UnitNumber", [](const Unit&) { return one(Fmt("%4s", StateDistrictNumberText.c_str())); }},
    {"UnitType", [](const Unit&) { return one(Fmt("%2s", DistrictTypeText.c_str())); }},
    {"/OrganizationID"},
    {"Year", [](const Unit&) { return one(num(CurrentSchoolYear + 1)); }}};
}  // namespace

XmlFile beginSubmission(const char* root, const char* schema, int version) {
  XmlFile file(root, schema, version);
  file.write(header, {});
  return file;
}

std::optional<fs::path> askForSubmission(const char* kind, std::string_view ending) {
  const DateTimeFields today = Date_SecondsToRecord(Date_Now());
  const std::string name = Fmt("%s_%4s%s_%04d%02d%02d", kind, StateDistrictNumberText.c_str(),
                               marss::schoolNumber().c_str(), today.year, today.month, today.day);
  return AskOutputFile(name + std::string(ending) + ".xml", "Save Text file as:");
}

bool saveSubmission(const fs::path& path, XmlFile& file) {
  return WriteOutputFile(path, file.finish(), "I/O Error.  Error creating XML file.");
}

std::string stateStudentId(const StudentSummaryRecord& student) { return Str_TrimTrailing(student.MarssAlternateID); }
bool IsValidMarssAlternateID(const StudentSummaryRecord& student) { return stateStudentId(student).size() == idLength; }

Values isoBirthDate(const StudentSummaryRecord& student) {
  return onlyIf(student.BirthMonth && student.BirthDate,
                Fmt("%04d-%02d-%02d", student.BirthYear, student.BirthMonth, student.BirthDate));
}

void IssueList::add(std::string issue) {
  if (list_.rows.size() <= mostIssues)
    list_.rows.push_back(list_.rows.size() < mostIssues ? std::move(issue) : overflow_);
}

void IssueList::show(const std::vector<std::string>& above) const {
  ResultList list = list_;
  if (list.rows.empty() && !above.empty()) list.rows.push_back(list.none);
  list.rows.insert(list.rows.begin(), above.begin(), above.end());
  RunResultList(list);
}
}  // namespace minnesota
