#pragma once
// Window: a student's removals from school.
#include <vector>

#include "platform/columns.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Students.h"

// Edits the caller's copy of a student's removals, which the caller saves. True: something may have changed.
bool EditRemovalsDialog(std::vector<RemovalRecord>&, const StudentSummaryRecord&);

struct NumberedRemoval : RemovalRecord {
  int number = 0;
};
extern const std::vector<ListColumn<NumberedRemoval>> RemovalColumns;
std::string RemovalToDelete(const RemovalRecord&);  // for Alert::Delete
std::vector<NumberedRemoval> NumberRemovals(const std::vector<RemovalRecord>&);
