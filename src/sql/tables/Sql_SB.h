#pragma once
// Standards and benchmarks of a building and school year: seven tables of definitions and four of students' results.
#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "platform/dates.h"
#include "platform/text.h"
#include "sql/errors.h"

enum class SBKind { SubjectArea, Standard, StandardInstance, BenchmarkGroup, Benchmark, BenchmarkInstance, ResultDef };

// A kind's own ID is the last one that it uses. Only IDs of standards and benchmarks are case-sensitive.
struct SBKey {
  FixedText<5> area, standard, group, benchmark, instance, symbol;
  bool operator==(const SBKey&) const = default;
};
struct SBDefinition {
  SBKey key;
  FixedText<255> text;      // name, or an instance's text; areas keep 35 characters, groups 100, symbols 20
  FixedText<8> testId;      // of a benchmark instance
  std::int16_t cutoff = 0;  // of a symbol, in percent
  bool operator==(const SBDefinition&) const = default;
};
Rc SqlFetchAll_SB(SqlErrorList&, SBKind, std::vector<SBDefinition>&);  // an area's symbols: highest cutoff first
// Replaces the definitions under one parent.
Rc SqlWriteByParent_SB(SqlErrorList&, SBKind, const SBKey& parent, std::span<const SBDefinition>);

struct SBResult {
  SBKey key;
  FixedText<16> teacher;
  FixedText<50> comment;
  FixedText<2> term;
  std::int16_t percent = 0;               // tenths of a percent, if calculated; otherwise key.symbol is the result
  std::int16_t gradeLevel = 0, year = 0;  // year: when the school year begins, two digits
  Seconds1904 date = 0;
  std::uint32_t stuRefNum = 0;
  bool calculated = false, standard = false;
  bool operator==(const SBResult&) const = default;
};
using EachSBResult = std::function<void(const SBResult&)>;
Rc SqlEachResultOfStudents_SB(SqlErrorList&, std::span<const std::uint32_t> stuRefNums, const EachSBResult&);
// All students' results for the definitions of one kind under one parent: for standards, or for benchmarks.
Rc SqlEachResultUnder_SB(SqlErrorList&, SBKind, const SBKey& parent, const EachSBResult&);
Rc SqlInsertResults_SB(SqlErrorList&, std::span<const SBResult>);
// Replaces the student's `stored` results. Only the tables in which something changes are written.
Rc SqlWriteStudent_SB(SqlErrorList&, std::uint32_t stuRefNum, std::span<const SBResult>,
                      std::span<const SBResult> stored);
// Deletes the stored result with the same key, grade level, date, year and student, calculated or not.
Rc SqlDeleteOneStudentResult_SB(SqlErrorList&, const SBResult&);

// What refers to a definition: definitions below it, and students' results. A group's are found in all areas.
struct SBDependantRows {
  std::int32_t definitions = 0, results = 0;
};
Rc SqlCountDependants_SB(SqlErrorList&, SBKind, const SBKey&, SBDependantRows&);
Rc SqlFetchNamed_SB(SqlErrorList&, SBKind, std::vector<SBDefinition>&);  // the definitions that have dependants
Rc SqlDeleteDependants_SB(SqlErrorList&, SBKind, const SBKey&);          // all or none
