#pragma once
// The reasons as windows and reports name them. Call ReadReasonsAndCutoffs first.
#include <string>
#include <vector>

#include "attendance/period_lists.h"
#include "session/admin_info.h"

namespace periods {
constexpr int ReasonsInLegend = 32;  // and in the edit windows; files and Mass Assign may use higher ones

inline std::string reasonName(int reason) {
  return reason < std::ssize(CurrentAdminInfo->ReasonTexts) ? CurrentAdminInfo->ReasonTexts[reason].str() : "";
}
// The chosen reasons that a legend can explain, because they have a name.
inline std::vector<int> explainedReasons(const PeriodAttendanceCriterion::ReasonFlags& chosen) {
  std::vector<int> reasons;
  for (int reason = 0; reason < ReasonsInLegend; ++reason)
    if (chosen[static_cast<std::size_t>(reason)] && !Str_Trim(reasonName(reason)).empty()) reasons.push_back(reason);
  return reasons;
}
inline std::string reasonChoice(int reason) { return Fmt("%2d - %-16s", reason, reasonName(reason).c_str()); }
inline std::vector<std::string> reasonChoices() {
  std::vector<std::string> texts;
  for (int reason = 0; reason < std::ssize(CurrentAdminInfo->ReasonTexts); ++reason)
    texts.push_back(reasonChoice(reason));
  return texts;
}
}  // namespace periods
