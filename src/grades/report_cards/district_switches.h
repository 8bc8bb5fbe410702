#pragma once
// What single districts want otherwise on report cards and summary labels.
#include "session/session.h"
#include "session/terms.h"

inline bool District_UsesResponsibilityGPA() { return District_IsOneOf({1001, 1980}); }  // for the year's
inline bool District_CapsGPAAtFour() { return District_IsOneOf({1032}); }
inline bool District_UsesHomeroomLabel() { return District_IsOneOf({1253, 1763}); }
inline bool District_ShowsHomeroomLine() { return !District_IsOneOf({1521, 2046}); }
inline bool District_ShowsGradCredits() { return !District_IsOneOf({1966, 2082}); }
inline bool District_ShowsCounselor() { return District_IsOneOf({1213}); }
inline bool District_ShowsAttendance() { return !District_IsOneOf({1075, 1980, 2106}); }
inline bool District_HidesStarOfCourse() { return District_IsOneOf({1019}); }
inline bool SummaryLabelShowsRank() { return !District_IsOneOf({1079, 1543, 1624, 1932}); }
inline bool SummaryLabelShowsCumGPA() { return !District_IsOneOf({1624}); }

// As of when a report card states rank, cumulative GPA and credits: in two districts they move by semesters only.
inline TermType District_ClassRankTerm(TermType term) {
  if (!District_IsOneOf({1312, 2567})) return term;
  return term == Term::Qtr1 ? Term::None : term == Term::Qtr3 ? Term::Qtr2 : term;
}
