#pragma once
// Window: what the imports from last year share: its students, the date, and the questions. A SecondBuilding opens last
// year's database.
#include <optional>
#include <unordered_map>
#include <vector>

#include "foodservice/accounts/account_dialogs.h"
#include "sql/tables/Sql_Students.h"

namespace foodservice {
class LastYearStudents {
 public:
  static std::optional<LastYearStudents> load();  // none: the user has been told
  // Last year's record of the student with this number, these names and this birth date. Null: there was none.
  const StudentLunchRecord* match(const StudentSummaryRecord&) const;
  // For students who don't match: last year's record under the same number, but another name or birth date.
  StudentLunchRecord underOtherName(const StudentSummaryRecord&) const;

 private:
  std::unordered_map<std::uint32_t, StudentSummaryRecord> students_;
  std::unordered_map<std::uint32_t, StudentLunchRecord> records_;
  StudentLunchRecord untouched_;
};

std::string listed(const std::vector<std::string>& names);  // at most ten
// Ends a summary with those whose `what` ("balance") was found under another name. Nobody: empty.
std::string notCarriedOver(const std::string& students, const char* what);

std::vector<int> studentsToImport();         // in the open building, including adults, by name
bool confirmImport(std::string_view doubt);  // "... Are you sure you want to proceed?"
bool ConfirmImportOverExistingTransactions(bool alsoOfFamilies);
std::optional<Seconds1904> askConfirmedDate(const DateQuestion&);  // asks until the user confirms it
}  // namespace foodservice
