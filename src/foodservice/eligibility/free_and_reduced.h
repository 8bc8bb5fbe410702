#pragma once
// The students who get free or reduced-price meals, for the checks that the office runs on them.
#include <optional>
#include <vector>

#include "foodservice/lunch_ledger.h"
#include "students/runs/student_run.h"

namespace foodservice {

struct FreeAndReduced {
  static std::optional<FreeAndReduced> load();  // none: the user has been told, or may not read sensitive data

  StudentRun run;                    // with contacts and lunch records
  LunchLedger ledger;                // the students' status notes, and all rows of families
  std::vector<RunStudent> students;  // of the open building, without adults, by name

  bool has(AccountKey, std::initializer_list<int> types) const;  // an undeleted row of one of these types
};

// Returns each account once, in an order that depends on the current time.
std::vector<AccountKey> ShuffleSampleAccounts(const std::vector<AccountKey>&);
int SampleCountFor(int accounts);  // three percent

}  // namespace foodservice
