#pragma once
// Window: what the imports from the year before share: its students, the date, and the questions. That year's
// database is opened by a SecondBuilding.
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
  // Of those who don't match: what last year's student of the same number had, under another name or birth date.
  std::int32_t balanceUnderOtherName(const StudentSummaryRecord&) const;

 private:
  std::unordered_map<std::uint32_t, StudentSummaryRecord> students_;
  std::unordered_map<std::uint32_t, StudentLunchRecord> records_;
  StudentLunchRecord untouched_;
};

std::vector<int> studentsToImport();         // of the open building, adults too, in the order of names
bool confirmImport(std::string_view doubt);  // "... Are you sure you want to proceed?"
bool ConfirmImportOverExistingTransactions(bool alsoOfFamilies);
std::optional<Seconds1904> askConfirmedDate(const DateQuestion&);  // until the user is sure of it
}  // namespace foodservice
