#pragma once
// How the results of all students are spread over a subject area's symbols, for each instance that a query asks about.
#include <optional>
#include <vector>

#include "standards/sb_results.h"

namespace standards {

enum class QueryOrder { ByItem = 1, ByInstance };
enum class ResultsToQuery { All = 1, Best, MostRecent };  // of a student's results for one instance

struct Query {
  SBKind item;     // what is asked about: Standard or Benchmark
  SBKey key = {};  // without the item's ID, or without an instance: all of them
  QueryOrder order = QueryOrder::ByItem;
  ResultsToQuery results = ResultsToQuery::All;
  Seconds1904 cutoff = 0;  // the last day whose results count
  bool studentList = false, inactive = true, composite = true;
  bool operator==(const Query&) const = default;
};

struct Tally {
  SBKey key;                // of the instance
  std::vector<int> counts;  // for each symbol, in order
  int total = 0;
};
struct ListedResult {
  int student;  // the record number
  SBResult result;
};
struct QueryCounts {
  std::vector<Tally> tallies;  // in the query's order
  Tally composite;
  std::vector<ListedResult> studentList;  // if the query asks for it
};
// `students`: the record numbers of those who count. None: the user has been told.
std::optional<QueryCounts> CountQueryResults(const SBDefinitions&, const Query&, const std::vector<int>& students);

}  // namespace standards
