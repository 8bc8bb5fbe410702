#pragma once
// Finds the student of a result file's record, by the criteria that the user has chosen.
#include <string>
#include <unordered_map>
#include <vector>

#include "sql/tables/Sql_Students.h"
#include "testscores/import/result_file.h"

namespace testscores {
class StudentMatch {  // among the students of the open building, without adults
 public:
  explicit StudentMatch(const TestImportContext&);
  // Accents and signs in names don't matter, unless a student matches with them. If several match, takes the one in the
  // grade that the record's student has by now; if still several, the one with exactly this first name. A single match
  // by name alone may be one grade off, after a repeated or skipped year. A name, birth date or ID that the record
  // lacks matches nobody. Null: no match, or no way to tell which.
  const StudentSummaryRecord* find(const ResultRecord&);
  using Students = std::vector<const StudentSummaryRecord*>;
  Students undecided;  // who matched the last record, if that was left open
  bool metUnknownSsnFormat = false;

 private:
  std::string idOf(const StudentSummaryRecord&) const;
  std::string idOf(const ResultRecord&);
  std::string keyOf(std::string_view lastName, std::string_view id) const;
  using Spelling = std::string (*)(std::string_view name);  // names with equal results are the same
  const StudentSummaryRecord* among(const Students&, const ResultRecord&, Spelling);
  bool fits(const StudentSummaryRecord&, const ResultRecord&, Spelling) const;
  int gradesApart(const StudentSummaryRecord&, const ResultRecord&) const;

  TestImportContext criteria_;
  std::unordered_map<std::string, Students> byKey_;
};
}  // namespace testscores
