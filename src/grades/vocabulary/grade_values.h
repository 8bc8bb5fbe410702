#pragma once
// What the grades of the open building are called and worth. Schedules hold grade numbers.
#include "session/admin_info.h"

// These tell the user when they fail.
bool ReadGradeNames(GradeValueTable& into = CurrentAdminInfo->GradeValues);
bool SaveGradeNames(const GradeValueTable& = CurrentAdminInfo->GradeValues);  // all of them or none

const GradeValueRow& GradeValueOf(int grade);  // a number that no grade has: as no grade
float GetGradeValueByScale(int grade, int gradingScale);
bool IsGradeExcludedFromGPA(int grade);  // no grade yet, or Incomplete
