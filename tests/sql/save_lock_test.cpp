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
    Rows theirsStay = {};  // the result if the user keeps what others have done
    bool isOne = false;    // rows with an equal rest are the same thing
  } cases[] = {
      {"both add", {}, {{1, 'a'}}, {{2, 'b'}}, {{1, 'a'}, {2, 'b'}}},
      {"both add the same", {}, {{1, 'a'}}, {{1, 'a'}}, {{1, 'a'}}},
      {"both add one of the same key", {}, {{1, 'a'}}, {{1, 'b'}}, {{1, 'b'}}, true, true, {{1, 'a'}}},
      {"which may repeat", {}, {{1, 'a'}}, {{1, 'b'}}, {{1, 'a'}, {1, 'b'}}, false, false},
      {"both add one thing under two keys", {}, {{1, 'a'}}, {{2, 'a'}}, {{2, 'a'}}, true, true, {{1, 'a'}}, true},
      {"one deletes, the other adds", {{1, 'a'}}, {{1, 'a'}, {2, 'b'}}, {}, {{2, 'b'}}},
      {"both delete one of two equal rows", {{1, 'a'}, {1, 'a'}}, {{1, 'a'}}, {{1, 'a'}}, {{1, 'a'}}, false, false},
      {"one deletes what the other changes",
       {{1, 'a'}},
       {},
       {{1, 'b'}, {2, 'x'}},
       {{1, 'b'}, {2, 'x'}},
       true,
       true,
       {{2, 'x'}}},
      {"the other way round", {{1, 'a'}}, {{1, 'b'}}, {}, {}, true, true, {{1, 'b'}}},
      {"both change one",
       {{1, 'a'}, {2, 'b'}},
       {{1, 'c'}, {2, 'b'}},
       {{1, 'd'}, {2, 'e'}},
       {{1, 'd'}, {2, 'e'}},
       true,
       true,
       {{2, 'e'}, {1, 'c'}}},
      {"both give it another key", {{1, 'a'}}, {{2, 'a'}}, {{3, 'a'}}, {{3, 'a'}}, true, true, {{2, 'a'}}},
      {"one the key, the other the rest", {{1, 'a'}}, {{2, 'a'}}, {{1, 'b'}}, {{1, 'b'}}, true, true, {{2, 'a'}}},
      {"one renames to what the other adds",
       {{1, 'a'}},
       {{1, 'a'}, {2, 'x'}},
       {{2, 'a'}},
       {{2, 'a'}},
       true,
       true,
       {{1, 'a'}, {2, 'x'}}},
      {"both delete one, and one changes its neighbour",
       {{1, 'a'}, {1, 'b'}},
       {{1, 'c'}},
       {{1, 'a'}},
       {{1, 'c'}},
       false,
       false},
      {"a row that is alike is another one", {{1, 'a'}, {2, 'b'}}, {{2, 'a'}}, {{2, 'b'}}, {{2, 'a'}}},
  };
  for (const auto& each : cases) {
    const SameRow<Rows::value_type> same{
        .byKey = [](auto& a, auto& b) { return a.first == b.first; },
        .byRest = [](auto& a, auto& b) { return a.second == b.second; },
        .areUnique = each.areUnique,
        .byMeaning = [&](auto& a, auto& b) { return each.isOne && a.second == b.second; }};
    Overlap both;
    EXPECT_EQ(JoinRows(each.theirs, each.stored, each.mine, same, both), each.joined) << each.what;
    EXPECT_EQ(both.found, each.asks) << each.what;
    both = {.keepsTheirs = true};
    const Rows kept = JoinRows(each.theirs, each.stored, each.mine, same, both);
    EXPECT_THAT(kept, testing::UnorderedElementsAreArray(each.asks ? each.theirsStay : each.joined)) << each.what;
  }
}

TEST(JoinParts, WhatNoPartNamesIsOneMore) {
  struct Record {
    char named, left, alsoLeft;
    bool operator==(const Record&) const = default;
  };
  const Record stored{'a', 'a', 'a'};
  const struct {
    Record theirs, mine, joined;
    bool asks = false;
  } cases[] = {{{'t', 'a', 'a'}, {'a', 'm', 'a'}, {'t', 'm', 'a'}},
               {{'a', 't', 'a'}, {'m', 'a', 'a'}, {'m', 't', 'a'}},
               {{'a', 't', 'a'}, {'m', 'a', 'm'}, {'m', 'a', 'm'}, true}};
  for (const auto& each : cases) {
    Overlap both;
    EXPECT_EQ(JoinParts(each.theirs, stored, each.mine, both, &Record::named), each.joined);
    EXPECT_EQ(both.found, each.asks);
  }
}

TEST(JoinByKey, WhatHasOneKeyIsOneValue) {
  const Rows stored{{1, 'a'}, {1, 'b'}, {2, 'c'}, {3, 'd'}}, mine{{1, 'x'}, {2, 'c'}, {4, 'm'}};
  const auto join = [&](const Rows& theirs, Overlap& both) {
    return JoinByKey(theirs, stored, mine, both, &Rows::value_type::first);
  };
  Overlap both;
  EXPECT_EQ(join({{1, 'a'}, {1, 'b'}, {2, 'y'}, {2, 'z'}, {3, 'd'}, {5, 't'}}, both),
            (Rows{{1, 'x'}, {2, 'y'}, {2, 'z'}, {5, 't'}, {4, 'm'}}));
  EXPECT_FALSE(both.found);
  EXPECT_EQ(join({{1, 'a'}, {2, 'c'}, {3, 'd'}}, both), mine);
  EXPECT_TRUE(both.found);
}

TEST(JoinRows, WhatOthersHaveBegunToUseIsAskedAboutWhenItGoes) {
  const SameRow<Rows::value_type> same{.byKey = [](auto& a, auto& b) { return a.first == b.first; },
                                       .byRest = [](auto& a, auto& b) { return a.second == b.second; },
                                       .name = [](auto& row) { return std::string(1, row.second); }};
  const Rows stored{{1, 'a'}, {2, 'b'}, {3, 'c'}}, now{{3, 'c'}, {4, 'b'}, {5, 'e'}};  // one deleted, one renumbered
  Overlap both;
  EXPECT_EQ(JoinUsedRows(stored, stored, stored, now, same, both), now);
  EXPECT_EQ(both.inUse, "a\nb");
  both = {.keepsTheirs = true};
  EXPECT_THAT(JoinUsedRows(stored, stored, stored, now, same, both),
              testing::UnorderedElementsAre(Rows::value_type{1, 'a'}, Rows::value_type{2, 'b'},
                                            Rows::value_type{3, 'c'}, Rows::value_type{5, 'e'}));
  EXPECT_EQ(both.inUse, "");
}
}  // namespace
