#pragma once
// Window: reads a file with the numbers that a state has given to students, and stores them.
#include <functional>
#include <string>
#include <vector>

#include "sql/tables/Sql_Students.h"

namespace states {
struct ImportedId {
  std::string lastName = {}, firstName = {};
  char sex = 0;
  std::string localNumber = {}, stateId = {};
  std::function<bool(const StudentSummaryRecord&)> alsoFits = {};  // the state's own test; none: the row fits nobody
};

struct IdFile {
  std::vector<ImportedId> (*read)(const std::vector<std::string>& lines);
  bool saysWhenAllMatched = false;
};
void importStateIds(const IdFile&);
}  // namespace states
