#pragma once
// What single districts want otherwise on report cards and summary labels.
#include <algorithm>
#include <initializer_list>

#include "session/session.h"
#include "session/terms.h"

namespace grades {
inline bool districtIsOneOf(std::initializer_list<int> numbers) { return std::ranges::count(numbers, DistrictNumber); }
}  // namespace grades

inline bool District_UsesResponsibilityGPA() { return grades::districtIsOneOf({1001, 1980}); }  // for the year's
inline bool District_CapsGPAAtFour() { return grades::districtIsOneOf({1032}); }
inline bool District_UsesHomeroomLabel() { return grades::districtIsOneOf({1253, 1763}); }
inline bool District_ShowsHomeroomLine() { return !grades::districtIsOneOf({1521, 2046}); }
inline bool District_ShowsGradCredits() { return !grades::districtIsOneOf({1966, 2082}); }
inline bool District_ShowsCounselor() { return grades::districtIsOneOf({1213}); }
inline bool District_ShowsAttendance() { return !grades::districtIsOneOf({1075, 1980, 2106}); }
inline bool District_HidesStarOfCourse() { return grades::districtIsOneOf({1019}); }
inline bool SummaryLabelShowsRank() { return !grades::districtIsOneOf({1079, 1543, 1624, 1932}); }
inline bool SummaryLabelShowsCumGPA() { return !grades::districtIsOneOf({1624}); }

// As of when a report card states rank, cumulative GPA and credits: in two districts they move by semesters only.
inline TermType District_ClassRankTerm(TermType term) {
  if (!grades::districtIsOneOf({1312, 2567})) return term;
  return term == Term::Qtr1 ? Term::None : term == Term::Qtr3 ? Term::Qtr2 : term;
}
