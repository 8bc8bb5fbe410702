#pragma once
// The names and values of the open building's grades. Schedules store grade numbers.
#include "session/admin_info.h"

// These tell the user when they fail.
bool ReadGradeNames(GradeValueTable& into = CurrentAdminInfo->GradeValues);
bool SaveGradeNames(const GradeValueTable& = CurrentAdminInfo->GradeValues);  // all of them or none

const GradeValueRow& GradeValueOf(int grade);  // an unknown number counts as no grade
float GetGradeValueByScale(int grade, int gradingScale);
bool IsGradeExcludedFromGPA(int grade);  // no grade yet, or Incomplete
