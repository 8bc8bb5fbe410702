#pragma once
// Window: the heading of the states' student windows. Its items: 2702 name, 2703 student number, 2704 state number,
// 2705 birth date, 2706 sex, 2707 social security number, and 2708 the drawn `leftOut` notice.
#include <string>

#include "sql/tables/Sql_Students.h"

// `leftOut`: the notice for a student who is not reported to the state.
void ShowStudentHeading(const StudentSummaryRecord&, std::string leftOut);

std::string ReadableSocialSecurity(const StudentSummaryRecord&);  // "" without the right to read Student General Data
