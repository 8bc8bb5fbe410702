#pragma once
// Window: what Iowa's files have in common.
#include <string>
#include <string_view>
#include <vector>

#include "session/codes/student_codes.h"
#include "state/student_columns.h"

namespace iowa {
using namespace states;

constexpr std::string_view errorOpeningFile = "I/O Error.  Error opening file.";

// The first and the last line of a file for the state, which share a number.
class Batch {
 public:
  Batch(FileWriter&, const std::vector<std::string>& restOfHeader);  // writes the header
  void end() const;                                                  // writes the trailer, which counts itself

 private:
  FileWriter& file_;
  std::string number_;
};

std::string fileNameOfBuilding(const char* kind);  // "S1_181234001"
std::string ReplacePunctuationWithBlanks(std::string_view);
void tellProcessed(int records, std::size_t students);

bool isInPreschool(const Student&), isInKindergarten(const Student&);
std::string gradeOf(const Student&);                      // "PK", "KG", "01"
const EnrollmentHistoryRecord& lastStay(const Student&);  // empty if the student has none

template <auto Name, class Row>
std::string cleanNameOf(const Row& student) {
  return ReplacePunctuationWithBlanks(valueOf(student, Name));
}
template <auto Race, class Row>
std::string raceOf(const Row& student) {
  return oneOrZero(IsYesCode(valueOf(student, Race)));
}
}  // namespace iowa
