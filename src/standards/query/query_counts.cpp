#include "standards/query/query_counts.h"

#include <algorithm>
#include <map>
#include <unordered_map>

#include "session/student_index.h"

namespace standards {
namespace {
constexpr Seconds1904 Day = 86'400;

struct Found {
  int student, tally;
  int place;  // of its symbol; after the last one if it has none
  SBResult result;
};
using Founds = std::vector<Found>;

std::vector<Tally> emptyTallies(const SBDefinitions& definitions, const Query& query, std::size_t symbols) {
  const auto id = SBKind_Id(query.item);
  const SBKind instances = query.item == SBKind::Standard ? SBKind::StandardInstance : SBKind::BenchmarkInstance;
  const auto isAsked = [&](const SBKey& key, SBId SBKey::*which) {
    return (query.key.*which).empty() || query.key.*which == key.*which;
  };
  std::vector<Tally> tallies;
  for (const SBDefinition& item : definitions.list(query.item, query.key))
    for (const SBDefinition& instance : definitions.list(instances, item.key))
      if (isAsked(instance.key, id) && isAsked(instance.key, &SBKey::instance))
        tallies.push_back({instance.key, std::vector<int>(symbols)});
  if (query.order == QueryOrder::ByInstance)
    std::ranges::stable_sort(
        tallies, [](const Tally& a, const Tally& b) { return Str_CompareNoCase(a.key.instance, b.key.instance) < 0; });
  return tallies;
}

// The students' results for the tallies' instances up to the cutoff, in the order of reading.
std::optional<Founds> findResults(const Query& query, const std::vector<int>& students,
                                  const std::vector<Tally>& tallies, std::span<const SBDefinition> symbols) {
  const auto id = SBKind_Id(query.item);
  std::unordered_map<std::uint32_t, int> studentOf;
  for (const int student : students) studentOf[StuRefNumOf(student)] = student;
  std::map<std::pair<SBId, SBId>, int> tallyOf;
  for (int n = 0; const Tally& tally : tallies) tallyOf[{tally.key.*id, tally.key.instance}] = n++;
  const SBKey parent = SBKey_Parent(query.item, query.key);

  Founds found;
  const auto take = [&](const SBResult& result) {
    const auto student = studentOf.find(result.stuRefNum);
    const auto tally = tallyOf.find({result.key.*id, result.key.instance});
    if (student == studentOf.end() || tally == tallyOf.end() || result.date / Day > query.cutoff / Day) return;
    if (SBKey_Parent(query.item, result.key) != parent) return;  // the tables ignore the case of some IDs
    const int place = SBResult_SymbolPlace(symbols, result);
    found.push_back({student->second, tally->second, place < 0 ? static_cast<int>(symbols.size()) : place, result});
  };
  SqlErrorList errors;
  const OneMoment together;
  if (SqlSucceeded(SqlEachResultUnder_SB(errors, query.item, parent, take))) return found;
  DisplaySqlError("An error occurred reading a student result record.", errors);
  return {};
}

// One for each student and instance, unless all are asked for. Among equals, the one read last.
std::vector<const Found*> countedOf(const Founds& found, ResultsToQuery which) {
  std::vector<const Found*> counted;
  std::unordered_map<std::int64_t, std::size_t> placeOf;
  for (const Found& next : found) {
    const std::int64_t whose = std::int64_t{next.student} << 32 | next.tally;
    if (which == ResultsToQuery::All || placeOf.try_emplace(whose, counted.size()).second) {
      counted.push_back(&next);
      continue;
    }
    const Found*& kept = counted[placeOf[whose]];
    if (which == ResultsToQuery::Best ? next.place <= kept->place : next.result.date >= kept->result.date) kept = &next;
  }
  return counted;
}

// The students who count, by grade and name, with all their results, newest first, or only the best or newest one.
std::vector<ListedResult> listOf(Founds found, const std::vector<bool>& counts, ResultsToQuery which) {
  std::erase_if(found, [&](const Found& each) { return !counts[each.student]; });
  std::ranges::reverse(found);  // of equal ones, the one that was counted comes first
  std::ranges::stable_sort(found, [&](const Found& a, const Found& b) {
    if (a.student != b.student) {
      if (CompareStudents_GradeName(a.student, b.student)) return true;
      return !CompareStudents_GradeName(b.student, a.student) && a.student < b.student;
    }
    if (which == ResultsToQuery::Best && a.place != b.place) return a.place < b.place;
    return a.result.date > b.result.date;
  });
  std::vector<ListedResult> list;
  for (const Found& each : found)
    if (which == ResultsToQuery::All || list.empty() || list.back().student != each.student)
      list.push_back({each.student, each.result});
  return list;
}
}  // namespace

std::optional<QueryCounts> CountQueryResults(const SBDefinitions& definitions, const Query& query,
                                             const std::vector<int>& students) {
  const auto symbols = definitions.list(SBKind::ResultDef, query.key);
  QueryCounts counts{emptyTallies(definitions, query, symbols.size()), {{}, std::vector<int>(symbols.size())}};
  std::optional<Founds> found = findResults(query, students, counts.tallies, symbols);
  if (!found) return {};
  std::vector<bool> studentCounts(MemoryList.size());
  for (const Found* each : countedOf(*found, query.results)) {
    if (each->place == std::ssize(symbols)) continue;
    for (Tally* tally : {&counts.tallies[each->tally], &counts.composite}) {
      ++tally->counts[each->place];
      ++tally->total;
    }
    studentCounts[each->student] = true;
  }
  if (query.studentList) counts.studentList = listOf(std::move(*found), studentCounts, query.results);
  return counts;
}

}  // namespace standards
