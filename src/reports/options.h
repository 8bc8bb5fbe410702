#pragma once
// Window: options that many reports ask for.
#include <array>
#include <cstdint>
#include <string_view>

#include "platform/dates.h"

// Asks for two days, both included: `end` is the last second of its day. False: canceled, and both are unchanged.
bool DateRangeDialog(std::string_view title, Seconds1904& start, Seconds1904& end);

// Which students a query counts. Each value is a position in its popup; 1 lets everybody pass.
struct DemographicFilter {
  std::int16_t gender = 1, ethnicity = 1, migrant = 1, specialEd = 1, lunch = 1, ell = 1;
  bool active = false;
};
bool DemographicFilter_Dialog(DemographicFilter&);  // what was picked stays, even after Cancel
// Needs a run with Rows::General, Rows::Contacts and Rows::Lunch.
struct RunStudent;
bool DemographicFilter_StudentPasses(const RunStudent&, const DemographicFilter&);
std::array<const char*, 6> DemographicFilter_Texts(const DemographicFilter&);  // for headings, in the values' order
