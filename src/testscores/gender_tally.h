#pragma once
// A range of scores, and how many results of girls and of boys lie in it.
#include <array>
#include <cstddef>
#include <iterator>

struct ScoreRange {
  enum : int { AtLeast = 1, FromTo };
  int rule = AtLeast;
  double atLeast = 0, from = 0, to = 0;
  bool holds(double score) const { return rule == AtLeast ? score >= atLeast : score >= from && score <= to; }
  bool operator==(const ScoreRange&) const = default;
};

namespace testscores {
struct GenderTally {
  struct Counts {
    int met = 0, evaluated = 0;
  };
  struct Row {
    Counts females, males;
  };
  std::array<Row, 13> grades{};  // at testing
  Row total{};

  void add(int grade, double score, const ScoreRange& range, char gender) {
    if (grade < 0 || grade >= std::ssize(grades)) return;
    for (Row* row : {&grades[static_cast<std::size_t>(grade)], &total}) {
      Counts& counts = gender == 'M' ? row->males : row->females;
      ++counts.evaluated;
      counts.met += range.holds(score);
    }
  }
};
}  // namespace testscores
