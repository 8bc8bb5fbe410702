#include "grades/vocabulary/grade_values.h"

#include "session/course_table.h"
#include "session/session.h"
#include "sql/locks.h"

bool ReadGradeNames(GradeValueTable& into) {
  SqlErrorList e;
  if (SqlSucceeded(LoadFileIntoMem_SysInfo_GradeValues(e, into))) return true;
  DisplaySqlError("Error reading SYSINFO Grade Names data.", e);
  return false;
}

bool LockGradeNames() {
  SqlErrorList e;
  if (SqlSucceeded(SqlLockAllRows(e, names::SysInfo_GradeValues))) return true;
  if (SqlStateToErrorCode(e) == SqlCode::Held)
    DisplaySqlError("Someone else is editing Grade Values. You will not be able to make changes.", e, SqlTextAlone);
  else
    DisplaySqlError("Unable to lock Grade Names.", e);
  return false;
}

bool SaveGradeNames() {
  SqlErrorList e;
  if (SqlSucceeded(SqlWriteAll_SysInfo_GradeValues(e, CurrentAdminInfo->GradeValues))) return true;
  DisplaySqlError("Error saving SYSINFO Grade Names data.", e);
  return false;
}

bool UnlockGradeNames() {
  SqlErrorList e;
  if (SqlSucceeded(SqlCommitIfInTransaction(e))) return true;
  DisplaySqlError("Error saving SYSINFO Grade Names data.", e);
  return false;
}

const GradeValueRow& GradeValueOf(int grade) {
  const GradeValueTable& grades = CurrentAdminInfo->GradeValues;
  return grades[grade >= 0 && grade < static_cast<int>(grades.size()) ? static_cast<std::size_t>(grade) : 0];
}

float GetGradeValueByScale(int grade, int gradingScale) {
  const GradeValueRow& value = GradeValueOf(grade);
  return gradingScale == GradingScale::Raised    ? value.RaisedValue
         : gradingScale == GradingScale::Lowered ? value.LoweredValue
                                                 : value.Value;
}

bool IsGradeExcludedFromGPA(int grade) { return grade < 2 || (grade == 18 && DistrictNumber == 1916); }
