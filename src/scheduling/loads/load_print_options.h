#pragma once
// Window: the term, the grades and the order of courses for Load Print and for the Course Disaggregation Data.
#include "scheduling/report_options.h"

struct LoadPrintOptions : GradeRange {
  scheduling::CourseSort sort = scheduling::CourseSort::Number;
  TermType term = Term::Year;
  bool SplitMaleFemale = false;  // Load Print
  bool LegacyRaceCodes = false;  // Course Disaggregation Data
  bool operator==(const LoadPrintOptions&) const = default;
};

// None: canceled.
std::optional<LoadPrintOptions> LoadPrintOptionsDialog();
std::optional<LoadPrintOptions> CourseDisaggregationOptionsDialog();
