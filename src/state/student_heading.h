#pragma once
// Window: the head of the states' student windows. Its items: 2702 name, 2703 student number, 2704 the state's number,
// 2705 birth date, 2706 sex, 2707 social security number; and a drawn one, 2708 left out.
#include <string>

#include "sql/tables/Sql_Students.h"

// `leftOut`: what is said of a student who is not reported to the state.
void ShowStudentHeading(const StudentSummaryRecord&, std::string leftOut);

std::string ReadableSocialSecurity(
    const StudentSummaryRecord&);  // needs the right to read Student General Data, else ""
