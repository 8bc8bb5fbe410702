#pragma once
// Window: "Please Select A School Year", with which the commands on one year's courses or grades begin.
#include <optional>

namespace transcripts {
std::optional<int> SelectSchoolYearDialog();  // its second year; none: cancelled
}  // namespace transcripts
