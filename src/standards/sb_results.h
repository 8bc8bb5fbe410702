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

// Results are read after LoadSBDefinitions, which makes their tables. None: the user has been told.
// Each student's come in the order of SortStudentSBResults.
std::optional<std::vector<SBResult>> ReadStudentSBResults(std::uint32_t stuRefNum);

class SBResultsByStudent {  // for runs: four statements, however many students
 public:
  static std::optional<SBResultsByStudent> load(std::span<const std::uint32_t> stuRefNums);
  std::span<const SBResult> of(std::uint32_t stuRefNum) const;

 private:
  std::unordered_map<std::uint32_t, std::vector<SBResult>> results_;
};

// Others enter results of the same student, too: what was done here to `stored` goes into what he has by now, and then
// `now` is what is stored. False: nothing has changed, and the user knows.
bool SaveStudentSBResults(std::uint32_t stuRefNum, const std::vector<SBResult>& stored, std::vector<SBResult>& now);

// The same entry of a student's grade book. As in the tables' keys, the grade level plays no part, and letter case only
// in the IDs of standards and benchmarks.
bool SBResult_IsSameEntry(const SBResult&, const SBResult&);

// By area and standard; the standard's own results, then its benchmarks'; grade levels before courses; newest first.
void SortStudentSBResults(std::vector<SBResult>&);

// Among an area's symbols, 0 is the best; -1: none. Percentages are rounded to whole ones: 89.5 reaches the cutoff 90.
int SBResult_SymbolPlace(std::span<const SBDefinition> symbols, const SBResult&);
std::string SBResult_Symbol(const SBDefinitions&, const SBResult&);  // as stored; the one earned, or "???"
std::string SBResult_Percent(const SBResult&);                       // "87.5"; empty unless it is calculated
std::string SBYearText(int twoDigits);                               // "17-18"

struct SBResultWanted {
  SBKey key;              // without an instance: any
  bool standard = false;  // a result of the standard itself, not of a benchmark
  std::string_view term;  // "S1"; empty: any
  int year = 0;           // the school year's first, with two digits
};
// Of equal dates the later one in the list. Null: there is none.
const SBResult* LatestSBResult(std::span<const SBResult>, const SBResultWanted&);

// A student's sorted results as they are listed, below the definitions that they belong to.
struct SBLine {
  enum Kind { SubjectArea, Standard, Benchmark, Result } kind;
  std::string text;  // of a result: its instance's name
  int result = -1;   // its place among the results
};
std::vector<SBLine> SBResultLines(const SBDefinitions&, std::span<const SBResult>);
