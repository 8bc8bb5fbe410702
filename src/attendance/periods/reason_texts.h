#pragma once
// The reasons as windows and reports name them. ReadReasonsAndCutoffs first.
#include <string>
#include <vector>

#include "session/admin_info.h"

namespace periods {
constexpr int ReasonsInLegend = 32;  // and in the edit windows; files and Mass Assign bring higher ones too

inline std::string reasonName(int reason) {
  return reason < std::ssize(CurrentAdminInfo->ReasonTexts) ? CurrentAdminInfo->ReasonTexts[reason].str() : "";
}
inline std::string reasonChoice(int reason) { return Fmt("%2d - %-16s", reason, reasonName(reason).c_str()); }
inline std::vector<std::string> reasonChoices() {
  std::vector<std::string> texts;
  for (int reason = 0; reason < std::ssize(CurrentAdminInfo->ReasonTexts); ++reason)
    texts.push_back(reasonChoice(reason));
  return texts;
}
}  // namespace periods
