#pragma once
// Periods 0 to 7. Two missed for reason 0 or 1 make half a day, five a whole one. Cruz is not a member on day 3.
#include "attendance/editing_school.h"
#include "attendance/reasons_cutoffs.h"

class PeriodSchool : public EditingSchool {
 protected:
  PeriodSchool() {
    TestDatabase_Make({&names::SysInfo_Reasons, &names::SysInfo_Cutoffs, &names::PeriodAttendance,
                       &names::TeacherLunchCounts, &names::TeacherAttendanceCounts, &names::SysInfo_LunchCounts,
                       &names::SysInfo_RestrictCAESubmissionDate});
    LastPeriodNumber = 7;
    ReasonsAndCutoffs reasons;
    reasons.ReasonTexts[1] = "Ill <flu>";
    reasons.ReasonValidFlags[0] = reasons.ReasonValidFlags[1] = true;
    reasons.AttendanceCutoffs.fill({2, 5});
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_Reasons(errors, reasons)));
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_Cutoffs(errors, reasons)));
    store(Cruz, {{3, NonmemberDay}});
  }

  void mark(int day, std::vector<PeriodAttendanceRow> rows) {
    EXPECT_TRUE(SqlSucceeded(SqlWriteDay_PeriodAttendance(errors, static_cast<std::int16_t>(day - 1), rows)));
  }
  // Mark and reason, as in 0xE007; -1: no row.
  int periodOf(std::uint32_t stuRefNum, int day, int period) {
    return committed(names::PeriodAttendance, Fmt("Per%02dAttend*256+Per%02dReason", period + 1, period + 1),
                     Fmt("StuRefNum=%u AND DayNum=%d", stuRefNum, day));
  }
};
