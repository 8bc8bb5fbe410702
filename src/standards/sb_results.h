#pragma once
// Students' results for standards and benchmarks. A result names an instance and carries a symbol of its subject area,
// or a percentage that earns one.
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "standards/sb_definitions.h"

// Call LoadSBDefinitions first: it creates the tables of results. None: the user has been told. Each student's results
// are in the order of SortStudentSBResults.
std::optional<std::vector<SBResult>> ReadStudentSBResults(std::uint32_t stuRefNum);

class SBResultsByStudent {  // for runs: four statements, however many students
 public:
  static std::optional<SBResultsByStudent> load(std::span<const std::uint32_t> stuRefNums);
  std::span<const SBResult> of(std::uint32_t stuRefNum) const;

 private:
  std::unordered_map<std::uint32_t, std::vector<SBResult>> results_;
};

// Others enter results for the same student, too: what was changed here in `stored` is merged into the latest results,
// and `now` becomes what is stored. False: nothing has changed, and the user knows.
bool SaveStudentSBResults(std::uint32_t stuRefNum, const std::vector<SBResult>& stored, std::vector<SBResult>& now);

// The same entry of a student's grade book. As in the tables' keys, the grade level does not matter, and letter case
// matters only in the IDs of standards and benchmarks.
bool SBResult_IsSameEntry(const SBResult&, const SBResult&);

// By area and standard; the standard's own results, then its benchmarks'; grade levels before courses; newest first.
void SortStudentSBResults(std::vector<SBResult>&);

// The index among an area's symbols: 0 is the best; -1: none. Percentages are rounded first: 89.5 reaches cutoff 90.
int SBResult_SymbolPlace(std::span<const SBDefinition> symbols, const SBResult&);
std::string SBResult_Symbol(const SBDefinitions&, const SBResult&);  // as stored, or the one earned; "???": none
std::string SBResult_Percent(const SBResult&);                       // "87.5"; empty unless it is calculated
std::string SBYearText(int twoDigits);                               // "17-18"

struct SBResultWanted {
  SBKey key;              // without an instance: any
  bool standard = false;  // a result of the standard itself, not of a benchmark
  std::string_view term;  // "S1"; empty: any
  int year = 0;           // two digits: 17 for 2017-18
};
// If dates are equal, the later one in the list. Null: there is none.
const SBResult* LatestSBResult(std::span<const SBResult>, const SBResultWanted&);

// A student's sorted results as they are listed, below the definitions that they belong to.
struct SBLine {
  enum Kind { SubjectArea, Standard, Benchmark, Result } kind;
  std::string text;  // of a result: its instance's name
  int result = -1;   // its index in the results
};
std::vector<SBLine> SBResultLines(const SBDefinitions&, std::span<const SBResult>);
