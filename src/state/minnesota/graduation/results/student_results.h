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
};
using StudentTests = StudentResults<StandardsBasicRow>;
using StudentStandards = StudentResults<StandardsHighRow>;

// Lock_Standards is taken before reading. Saving is all or nothing; a year of 0 leaves the stored one.
std::optional<StudentTests> ReadTestResults(std::uint32_t stuRefNum, int recordType);
bool SaveTestResults(const StudentTests& edited, const StudentTests& stored, int recordType);
std::optional<StudentStandards> ReadHighStandards(std::uint32_t stuRefNum);
bool SaveHighStandards(const StudentStandards& edited, const StudentStandards& stored);
}  // namespace graduation
