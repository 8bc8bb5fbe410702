#include "scheduling/engine/conflict_groups.h"

#include <algorithm>
#include <array>

namespace scheduling {
namespace {
constexpr int LargestGroup = 6;

// Walks all groups of one size. Most requests fit around the sections already found for the rest of the group. Only if
// one doesn't is the whole group searched again.
template <int Words>
class GroupWalk {
 public:
  GroupWalk(std::span<const Request* const> requests, RunRules rules, Patience& patience)
      : requests_(requests), rules_(rules), patience_(patience), options_(requests.size()), blamed_(requests.size()) {
    for (std::size_t n = 0; n < requests.size(); ++n)
      for (const Choice* choice : requests[n]->choices)
        if (std::ranges::none_of(options_[n], [&](const Option& other) { return other.choice->time == choice->time; }))
          options_[n].push_back({choice->cells.template first<Words>(), choice});
  }

  std::vector<const Request*> blame(int size) {
    size_ = size;
    walk(0, 0, Seating{});
    std::vector<const Request*> blamed;
    for (std::size_t n = 0; n < requests_.size(); ++n)
      if (blamed_[n]) blamed.push_back(requests_[n]);
    return blamed;
  }

 private:
  struct Option {
    Cells<Words> cells;
    const Choice* choice;
  };
  struct Seating {
    Cells<Words> taken;
    std::array<const Choice*, LargestGroup> choices{};
  };

  // Seats the members from `place` to `last` around those before them.
  bool seat(int place, int last, Seating& seating) const {
    const PairRules& pair = pairs_[place];
    const Cells<Words> before = seating.taken;
    for (const Option& option : options_[members_[place]]) {
      const auto agrees = [&](int with) {
        return with < 0 || pair.allows(*option.choice, with, *seating.choices[with]);
      };
      if (option.cells.meets(before) || !agrees(pair.periodPartner) || !agrees(pair.termPartner)) continue;
      seating.choices[place] = option.choice;
      seating.taken = before;
      seating.taken |= option.cells;
      if (place == last || seat(place + 1, last, seating)) return true;
    }
    return false;
  }

  std::optional<Seating> seatGroup(int last, const std::optional<Seating>& others) const {
    if (!others) return {};
    if (Seating seating = *others; seat(last, last, seating)) return seating;
    if (Seating seating; seat(0, last, seating)) return seating;
    return {};
  }

  void walk(int place, int first, const std::optional<Seating>& others) {
    for (int n = first; n + size_ - place <= std::ssize(requests_) && patience_.step(); ++n) {
      members_[place] = n;
      group_[place] = requests_[n];
      pairs_[place] =
          PairRules(std::span(group_).first(place + 1), place > 0 ? pairs_[place - 1] : PairRules(), rules_);
      const std::optional<Seating> seating = seatGroup(place, others);
      if (place + 1 < size_)
        walk(place + 1, n + 1, seating);
      else if (!seating)
        for (const int member : std::span(members_).first(size_)) blamed_[member] = true;
    }
  }

  const std::span<const Request* const> requests_;
  const RunRules rules_;
  Patience& patience_;
  std::vector<std::vector<Option>> options_;  // of each request, one for each time
  std::vector<bool> blamed_;
  int size_ = 0;
  std::array<int, LargestGroup> members_{};  // these three by index in the group
  std::array<const Request*, LargestGroup> group_{};
  std::array<PairRules, LargestGroup> pairs_{};
};
}  // namespace

std::vector<const Request*> cannotSitTogether(std::vector<const Request*> requests, RunRules rules,
                                              Patience& patience) {
  sortRequests(requests, Ties::Ascending);
  return withCellWords(requests, [&]<int Words>() {
    GroupWalk<Words> groups(requests, rules, patience);
    std::vector<const Request*> blamed;
    for (int size = 2; blamed.empty() && size <= LargestGroup && size < std::ssize(requests); ++size)
      blamed = groups.blame(size);
    return blamed;
  });
}
}  // namespace scheduling
