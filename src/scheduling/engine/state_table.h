#pragma once
// A number for each state that a search has been in. The table may forget some; the search then repeats that work.
#include <cstdint>
#include <utility>
#include <vector>

#include "scheduling/engine/cells.h"

namespace scheduling {
template <int Words>
struct SearchState {
  Cells<Words> open;           // what the requests still to be placed can take
  std::uint64_t progress = 0;  // how many are placed, and what the goal has counted of them
  std::uint64_t partners = 0;  // periods and terms that rules will still compare
  bool operator==(const SearchState&) const = default;
};

template <int Words>
class StateTable {
 public:
  using State = SearchState<Words>;

  int get(const State& state) const { return entries_.empty() ? 0 : entries_[placeOf(state)].number; }  // 0: none

  void put(const State& state, int number) {  // above 0
    if (2 * used_ >= entries_.size()) makeRoom();
    Entry& entry = entries_[placeOf(state)];
    used_ += entry.number == 0;
    entry = {state, number};
  }

 private:
  struct Entry {
    State state;
    int number = 0;
  };
  static constexpr std::size_t FirstSize = 256, MostBytes = 200'000'000;

  std::size_t placeOf(const State& state) const {  // its own, or the free one where it belongs
    std::uint64_t hash = mixed(mixed(state.progress) ^ state.partners);
    for (const std::uint64_t word : state.open.word) hash = mixed(hash ^ word);
    for (;; ++hash) {
      const std::size_t place = hash & (entries_.size() - 1);
      if (entries_[place].number == 0 || entries_[place].state == state) return place;
    }
  }
  static std::uint64_t mixed(std::uint64_t bits) {
    bits = (bits ^ bits >> 32) * 0x9E3779B97F4A7C15;
    return bits ^ bits >> 29;
  }

  void makeRoom() {
    if (2 * entries_.size() * sizeof(Entry) > MostBytes) {
      entries_.assign(entries_.size(), {});
      used_ = 0;
      return;
    }
    const std::size_t size = entries_.empty() ? FirstSize : 2 * entries_.size();
    for (const Entry& entry : std::exchange(entries_, std::vector<Entry>(size)))
      if (entry.number != 0) entries_[placeOf(entry.state)] = entry;
  }

  std::vector<Entry> entries_;  // its size is a power of two
  std::size_t used_ = 0;
};
}  // namespace scheduling
