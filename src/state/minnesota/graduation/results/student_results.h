#pragma once
// A student's data in one of the three edit windows. If something fails, the user has been told.
#include "state/minnesota/graduation/high_standards.h"

namespace graduation {
template <class Row>
struct StudentResults {
  std::uint32_t stuRefNum = 0;
  std::vector<Row> rows;
  int year = 0;           // of graduation; 0: none
  std::string narrative;  // only with high standards
  bool operator==(const StudentResults&) const = default;
};
using StudentTests = StudentResults<StandardsBasicRow>;
using StudentStandards = StudentResults<StandardsHighRow>;

std::optional<StudentTests> ReadTestResults(std::uint32_t stuRefNum, int recordType);
std::optional<StudentStandards> ReadHighStandards(std::uint32_t stuRefNum);
// All or nothing: merges the changes to `stored` into what others have stored since. A year of 0 keeps the stored one.
bool SaveTestResults(const StudentTests& edited, const StudentTests& stored, int recordType);
bool SaveHighStandards(const StudentStandards& edited, const StudentStandards& stored);
}  // namespace graduation
