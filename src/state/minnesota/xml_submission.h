#pragma once
// Window: what the XML files of the course catalog and early education share: name, header, and the list of issues
// shown after the file.
#include <optional>

#include "platform/files.h"
#include "reports/result_list.h"
#include "reports/xml_lines.h"
#include "sql/tables/Sql_Students.h"

namespace minnesota {
// The values of an XmlLine.
using Values = std::vector<std::string>;
inline Values one(std::string value) { return {std::move(value)}; }
inline Values onlyIf(bool condition, std::string value) { return condition ? one(std::move(value)) : Values{}; }
inline Values unlessEmpty(std::string_view value) { return onlyIf(!value.empty(), std::string(value)); }

// Writes the header up to the year. The caller continues and closes it.
XmlFile beginSubmission(const char* root, const char* schema, int version);

// "MCCC_STAFF" and "" propose MCCC_STAFF_0625042_20180115.xml. None: canceled.
std::optional<fs::path> askForSubmission(const char* kind, std::string_view ending = "");
inline constexpr const char* ExportingText = "Exporting...";  // next to the bar
bool saveSubmission(const fs::path&, XmlFile&);               // false: the user has been told

std::string stateStudentId(const StudentSummaryRecord&);
bool IsValidMarssAlternateID(const StudentSummaryRecord&);
Values isoBirthDate(const StudentSummaryRecord&);  // "2003-03-07"; none without month or day

// Issues never keep a record out of its file.
class IssueList {
 public:
  IssueList(ResultList list, std::string overflow) : list_(std::move(list)), overflow_(std::move(overflow)) {}
  void add(std::string issue);
  void show(const std::vector<std::string>& above = {}) const;  // these lines are not issues

 private:
  ResultList list_;
  std::string overflow_;  // replaces all after the hundredth
};
}  // namespace minnesota
