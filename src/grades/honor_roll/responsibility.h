#pragma once
// Two districts mark each student's responsibility in each course with three benchmarks, and ask for a good average of
// these on the honor roll.
#include "session/terms.h"
#include "standards/sb_results.h"

namespace grades {
class ResponsibilityMarks {
 public:
  static std::optional<ResponsibilityMarks> load(TermType);  // other districts have none. None: the user has been told
  std::vector<int> of(std::uint32_t stuRefNum, int course) const;  // 1 to 4 each

 private:
  TermType term_ = Term::None;
  SBDefinitions definitions_;
  SBResultsByStudent results_;
};
}  // namespace grades
