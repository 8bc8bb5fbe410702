#pragma once
// Changes the grades of many students together, without moving a course from its slot.
#include <span>

#include "sql/tables/Sql_ScheduleGrades.h"

// Only these students' courses, sections and locks, in the slots that they were saved from.
Rc SqlFetchSections_ScheduleGrades(SqlErrorList&, std::span<const std::int64_t> stuRefNums, SchedGradesByStuRefNum&);
// These students' courses, each in the slot that it was saved from, without the totals. FetchLocked locks until the
// transaction ends.
Rc SqlFetchSlots_ScheduleGrades(SqlErrorList&, std::span<const std::int64_t> stuRefNums, SchedGradesByStuRefNum&);
Rc SqlFetchLocked_ScheduleGrades(SqlErrorList&, std::span<const std::int64_t> stuRefNums, SchedGradesByStuRefNum&);
// Writes the slots that differ from `read` (from above, or LoadFileIntoMem_ScheduleGrades under a lock). All or none.
Rc SqlUpdateSlots_ScheduleGrades(SqlErrorList&, const SchedGradesByStuRefNum& read,
                                 const SchedGradesByStuRefNum& changed);
