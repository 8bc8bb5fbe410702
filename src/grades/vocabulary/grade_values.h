#pragma once
// What the grades of the open building are called and worth. Schedules hold grade numbers.
#include "session/admin_info.h"
#include "sql/lock_for_editing.h"

// These tell the user when they fail.
bool ReadGradeNames(GradeValueTable& into = CurrentAdminInfo->GradeValues);
bool LockGradeNames(WhenHeld = WhenHeld::Ask);  // before reading, when they shall be changed
bool SaveGradeNames(const GradeValueTable& = CurrentAdminInfo->GradeValues);  // all of them or none
bool UnlockGradeNames();

const GradeValueRow& GradeValueOf(int grade);  // a number that no grade has: as no grade
float GetGradeValueByScale(int grade, int gradingScale);
bool IsGradeExcludedFromGPA(int grade);  // no grade yet, or Incomplete
