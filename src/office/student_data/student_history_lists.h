#pragma once
// Window: columns of what a student has several of: for Edit Student Data, and for the editors of the same records.
// Those of removals are in removal_list.h.
#include <vector>

#include "platform/columns.h"
#include "sql/tables/Sql_ProgramsFact.h"
#include "sql/tables/Sql_Removals.h"

struct NumberedIncident : IncidentRecord {
  int number = 0;
};
std::vector<NumberedIncident> NumberIncidents(const std::vector<IncidentRecord>&);

extern const std::vector<ListColumn<NumberedIncident>> IncidentColumns;
extern const std::vector<ListColumn<ProgramFactRecord>> ProgramFactColumns;
