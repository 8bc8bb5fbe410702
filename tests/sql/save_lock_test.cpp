#include "sql/save_lock.h"

#include <gmock/gmock.h>

#include <utility>

namespace {
using Rows = std::vector<std::pair<int, char>>;  // a key, and the rest

TEST(JoinRows, WhatTwoHaveDoneIsKeptAndWhatBothHaveChangedIsAskedAbout) {
  const struct {
    const char* what;
    Rows stored, theirs, mine, joined;
    bool asks = false, areUnique = true;
  } cases[] = {
      {"both add", {}, {{1, 'a'}}, {{2, 'b'}}, {{1, 'a'}, {2, 'b'}}},
      {"both add the same", {}, {{1, 'a'}}, {{1, 'a'}}, {{1, 'a'}}},
      {"both add one of the same key", {}, {{1, 'a'}}, {{1, 'b'}}, {{1, 'b'}}, true},
      {"which may repeat", {}, {{1, 'a'}}, {{1, 'b'}}, {{1, 'a'}, {1, 'b'}}, false, false},
      {"one deletes, the other adds", {{1, 'a'}}, {{1, 'a'}, {2, 'b'}}, {}, {{2, 'b'}}},
      {"both delete one of two equal rows", {{1, 'a'}, {1, 'a'}}, {{1, 'a'}}, {{1, 'a'}}, {{1, 'a'}}, false, false},
      {"one deletes what the other changes", {{1, 'a'}}, {}, {{1, 'b'}}, {{1, 'b'}}, true},
      {"the other way round", {{1, 'a'}}, {{1, 'b'}}, {}, {}, true},
      {"both change one", {{1, 'a'}, {2, 'b'}}, {{1, 'c'}, {2, 'b'}}, {{1, 'd'}, {2, 'b'}}, {{2, 'b'}, {1, 'd'}}, true},
      {"both give it another key", {{1, 'a'}}, {{2, 'a'}}, {{3, 'a'}}, {{3, 'a'}}, true},
      {"one the key, the other the rest", {{1, 'a'}}, {{2, 'a'}}, {{1, 'b'}}, {{1, 'b'}}, true},
      {"a row that is alike is another one", {{1, 'a'}, {2, 'b'}}, {{2, 'a'}}, {{2, 'b'}}, {{2, 'a'}}},
  };
  for (const auto& each : cases) {
    const SameRow<Rows::value_type> same{.byKey = [](auto& a, auto& b) { return a.first == b.first; },
                                         .byRest = [](auto& a, auto& b) { return a.second == b.second; },
                                         .areUnique = each.areUnique};
    bool asks = false;
    EXPECT_EQ(JoinRows(each.theirs, each.stored, each.mine, same, asks), each.joined) << each.what;
    EXPECT_EQ(asks, each.asks) << each.what;
  }
}
}  // namespace
