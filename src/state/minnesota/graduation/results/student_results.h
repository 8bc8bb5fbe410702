#pragma once
// What one of the three edit windows holds of a student. When something fails the user has been told.
#include "state/minnesota/graduation/high_standards.h"

namespace graduation {
template <class Row>
struct StudentResults {
  std::uint32_t stuRefNum = 0;
  std::vector<Row> rows;
  int year = 0;           // of graduation; 0: none
  std::string narrative;  // with the high standards alone
  bool operator==(const StudentResults&) const = default;
};
using StudentTests = StudentResults<StandardsBasicRow>;
using StudentStandards = StudentResults<StandardsHighRow>;

std::optional<StudentTests> ReadTestResults(std::uint32_t stuRefNum, int recordType);
std::optional<StudentStandards> ReadHighStandards(std::uint32_t stuRefNum);
// All or nothing: what was done here to `stored` goes into what others have left by now. A year of 0 leaves that
// stored.
bool SaveTestResults(const StudentTests& edited, const StudentTests& stored, int recordType);
bool SaveHighStandards(const StudentStandards& edited, const StudentStandards& stored);
}  // namespace graduation
