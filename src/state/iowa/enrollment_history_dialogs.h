#pragma once
// Window: a student's enrollment history, and one record of it.
#include <functional>
#include <vector>

#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_Students.h"

// Iowa: edits the caller's copy of a student's stays, which the caller saves. True: something has changed. If the last
// stay is edited, its resident county becomes the student's County. `firstDay`: the only entry date that attendance
// allows for these stays; 0: any.
bool EditEnrollmentHistoryDialog(
    std::vector<EnrollmentHistoryRecord>&, StudentSummaryRecord&,
    const std::function<Seconds1904(const std::vector<EnrollmentHistoryRecord>&)>& firstDay = {});
