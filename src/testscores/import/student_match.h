#pragma once
// Whose a record of a result file is, by the criteria that the user has chosen.
#include <string>
#include <unordered_map>
#include <vector>

#include "sql/tables/Sql_Students.h"
#include "testscores/import/result_file.h"

namespace testscores {
class StudentMatch {  // among the students of the open building, without adults
 public:
  explicit StudentMatch(const TestImportContext&);
  // Accents and signs in names don't matter unless somebody fits with them, too.
  // Of several who fit, the one in the grade that the record's student has by now; of several there, the one with
  // exactly this first name. The only one who fits by name alone may have repeated or skipped a year: in any other
  // grade he is a namesake. A name, a birth date or an ID that the record lacks fits nobody. Null: none, or nobody
  // knows which.
  const StudentSummaryRecord* find(const ResultRecord&);
  using Students = std::vector<const StudentSummaryRecord*>;
  Students undecided;  // who fitted the record looked for last, if that was left open
  bool metUnknownSsnFormat = false;

 private:
  std::string idOf(const StudentSummaryRecord&) const;
  std::string idOf(const ResultRecord&);
  std::string keyOf(std::string_view lastName, std::string_view id) const;
  using Spelling = std::string (*)(std::string_view name);  // names that become the same are the same
  const StudentSummaryRecord* among(const Students&, const ResultRecord&, Spelling);
  bool fits(const StudentSummaryRecord&, const ResultRecord&, Spelling) const;
  int gradesApart(const StudentSummaryRecord&, const ResultRecord&) const;

  TestImportContext criteria_;
  std::unordered_map<std::string, Students> byKey_;
};
}  // namespace testscores
