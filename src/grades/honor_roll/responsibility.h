#pragma once
// Two districts rate each student's responsibility in each course by three benchmarks. Their honor rolls require a good
// average of these.
#include "session/terms.h"
#include "standards/sb_results.h"

namespace grades {
class ResponsibilityMarks {
 public:
  static std::optional<ResponsibilityMarks> load(TermType);  // empty in other districts. None: the user has been told
  std::vector<int> of(std::uint32_t stuRefNum, int course) const;  // 1 to 4 each

 private:
  TermType term_ = Term::None;
  SBDefinitions definitions_;
  SBResultsByStudent results_;
};
}  // namespace grades
