#pragma once
// Window: "Please Select A School Year", the first step of the commands on one year's courses or grades.
#include <optional>

namespace transcripts {
std::optional<int> SelectSchoolYearDialog();  // its second year; none: canceled
}  // namespace transcripts
