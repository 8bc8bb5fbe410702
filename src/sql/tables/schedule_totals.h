#pragma once
// What the schedules of many students carry in from earlier years, without their courses.
#include <cstdint>
#include <span>
#include <unordered_map>

#include "sql/errors.h"

struct ScheduleTotals {
  std::uint32_t StuRefNum = 0;
  float Earned = 0, Attempted = 0, GradePoints = 0;
  std::int16_t PrevNumRaisedGrades = 0;
};
using ScheduleTotalsByStuRefNum = std::unordered_map<std::uint32_t, ScheduleTotals>;  // only students who have a row
Rc SqlFetchStudents_ScheduleGradesOther(SqlErrorList&, std::span<const std::int64_t> stuRefNums,
                                        ScheduleTotalsByStuRefNum&);
Rc SqlSave_ScheduleGradesOther(SqlErrorList&, std::span<const ScheduleTotals>);  // all of them or none
