#pragma once
// Window: a student's incidents with their removals, on paper or in a text file.
#include <vector>

#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Students.h"

namespace wisconsin {
void previewIncidents(const std::vector<IncidentRecord>&, const StudentSummaryRecord&);
}
