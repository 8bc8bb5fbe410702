#pragma once
// Window: a student's enrollment history, and one record of it.
#include <functional>
#include <vector>

#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_Students.h"

// Iowa: edits a student's stays as they stand in an edit window, which saves them. True: something has changed.
// The resident county of a stay that is edited becomes the student's County. `firstDay`: the date on which attendance
// lets these stays begin, so that no other is accepted; 0: any is.
bool EditEnrollmentHistoryDialog(
    std::vector<EnrollmentHistoryRecord>&, StudentSummaryRecord&,
    const std::function<Seconds1904(const std::vector<EnrollmentHistoryRecord>&)>& firstDay = {});
