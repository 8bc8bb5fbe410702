#include "grades/vocabulary/grade_values.h"

#include "session/course_table.h"
#include "session/district_rules.h"

bool ReadGradeNames(GradeValueTable& into) {
  SqlErrorList e;
  return SqlSucceededOrTold(LoadFileIntoMem_SysInfo_GradeValues(e, into), e, "Error reading SYSINFO Grade Names data.");
}

bool SaveGradeNames(const GradeValueTable& values) {
  SqlErrorList e;
  return SqlSucceededOrTold(SqlWriteAll_SysInfo_GradeValues(e, values), e, "Error saving SYSINFO Grade Names data.");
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

bool IsGradeExcludedFromGPA(int grade) { return grade < 2 || (grade == 18 && District_ExcludesGrade18FromGpa()); }
