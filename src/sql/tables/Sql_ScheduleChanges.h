#pragma once
// Changes the schedules of many students, given by StuRefNum: the table has all buildings' students, and each building
// numbers its own courses.
#include <cstdint>
#include <span>
#include <vector>

#include "sql/connection.h"
#include "sql/tables/Sql_ScheduleGrades.h"

enum class Seated { All, WithGrades };
Rc SqlFetchInSection_ScheduleGrades(SqlErrorList&, int course, int section, Seated, std::vector<std::int64_t>& refs);
// All or none. The students keep the course, its grades and a lock to a term.
Rc SqlLeaveSection_ScheduleGrades(SqlErrorList&, int course, int section, std::span<const std::int64_t> refs);
Rc SqlDropCourses_ScheduleGrades(SqlErrorList&, std::span<const std::int64_t> courses,
                                 std::span<const std::int64_t> refs);

struct StudentSlots {
  std::uint32_t stuRefNum;
  std::vector<ScheduleSlot> slots;  // 60 at most, each with a course
};
// Replaces these students' courses; their totals stay. All of them or none.
Rc SqlReplaceStudents_ScheduleGrades(SqlErrorList&, std::span<const StudentSlots>);
