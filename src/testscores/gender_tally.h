#pragma once
// A range of scores, and how many results of girls and of boys are in it.
#include <array>
#include <cstddef>
#include <iterator>
#include <utility>

template <class Score>
struct ScoreRangeOf {
  enum : int { AtLeast = 1, FromTo };
  int rule = AtLeast;
  Score atLeast = 0, from = 0, to = 0;
  bool holds(Score score) const { return rule == AtLeast ? score >= atLeast : score >= from && score <= to; }
  // If only From is typed, To stays 0. That means this score and all above it.
  void putInOrder() {
    if (rule == AtLeast || from <= to) return;
    if (to == 0)
      *this = {AtLeast, from};
    else
      std::swap(from, to);
  }
  bool operator==(const ScoreRangeOf&) const = default;
};
using ScoreRange = ScoreRangeOf<double>;

namespace testscores {
struct GenderTally {
  struct Counts {
    int met = 0, evaluated = 0;
  };
  struct Row {
    Counts females, males;
  };
  std::array<Row, 13> grades{};  // when tested
  Row total{};

  void add(int grade, bool met, char gender) {
    if (grade < 0 || grade >= std::ssize(grades)) return;
    for (Row* row : {&grades[static_cast<std::size_t>(grade)], &total}) {
      Counts& counts = gender == 'M' ? row->males : row->females;
      ++counts.evaluated;
      counts.met += met;
    }
  }
};
}  // namespace testscores
