#pragma once
// What students have achieved in the content standards, and the narrative that goes with it.
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "sql/tables/Sql_Standards.h"

namespace graduation {
using HighRows = std::vector<StandardsHighRow>;
using HighSpan = std::span<const StandardsHighRow>;

constexpr int NoHighResult = 0, LastHighResult = 18;    // the result "0" is stored as 12
std::string HighResultText(int result);                 // "3", "PAS"; three blanks: none
std::optional<int> HighResultOfText(std::string_view);  // in upper or lower case
bool HighResult_Completes(int result);

bool CompareHighStandardRows(const StandardsHighRow&, const StandardsHighRow&);  // by number, then date
// Keeps a standard's best result, and of equal ones the latest. All results of unknown standards stay.
HighRows WithoutRepeatedStandards(HighSpan sorted);
bool IsDuplicateHighStandardRow(const StandardsHighRow&, HighSpan rows);  // ignores their course and teacher
inline char FlagOrBlank(char flag) { return flag ? flag : ' '; }          // for a status or technology requirement

// These tell the user when they fail. Rows come sorted.
std::optional<HighRows> ReadHighStandardsRecord(std::uint32_t stuRefNum);
std::optional<std::string> GetStudentNarrative(std::uint32_t stuRefNum);
std::optional<std::unordered_map<std::uint32_t, std::string>> LoadAllNarratives();  // by StuRefNum

class HighResults {  // all students' results, read in one statement
 public:
  static std::optional<HighResults> load();
  HighSpan of(std::uint32_t stuRefNum) const;

 private:
  std::unordered_map<std::uint32_t, HighRows> rows_;
};

// False: the user has been told.
bool WrittenOrTold(Rc, const SqlErrorList&);
}  // namespace graduation
