#pragma once
// Window: a Wisconsin student's discipline incidents, and the removals from school that followed each of them.
#include <vector>

#include "platform/columns.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Students.h"

// Edits the caller's copy of a student's incidents, which the caller saves. True: something may have changed.
bool EditIncidentsDialog_WI(std::vector<IncidentRecord>&, const StudentSummaryRecord&);

IncidentRecord NewIncident();
bool EditAnIncidentDialog(IncidentRecord&, const StudentSummaryRecord&);  // false: canceled, and it is unchanged

struct NumberedIncident : IncidentRecord {
  int number = 0;
};
extern const std::vector<ListColumn<NumberedIncident>> IncidentColumns;
std::string IncidentToDelete(const IncidentRecord&);  // for Alert::Delete
std::vector<NumberedIncident> NumberIncidents(const std::vector<IncidentRecord>&);
