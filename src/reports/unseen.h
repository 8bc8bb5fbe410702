#pragma once
// A stored definition, such as a list or a form, may have parts that the user may not see or that the building doesn't
// have. They are kept apart while the user works on the rest, and go back to their positions when it is saved.
#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

template <class Part>
struct Unseen {
  std::vector<std::pair<std::size_t, Part>> parts;  // with their indexes in the whole, ascending

  void takeFrom(std::vector<Part>& whole, auto&& isHidden) {
    std::vector<Part> seen;
    for (std::size_t place = 0; Part & part : whole) {
      if (isHidden(std::as_const(part)))
        parts.emplace_back(place, std::move(part));
      else
        seen.push_back(std::move(part));
      ++place;
    }
    whole = std::move(seen);
  }
  std::vector<Part> with(std::vector<Part> seen) const {
    for (const auto& [place, part] : parts)
      seen.insert(seen.begin() + static_cast<std::ptrdiff_t>(std::min(place, seen.size())), part);
    return seen;
  }
  bool operator==(const Unseen&) const = default;
};
