#pragma once
// Window: how many missed class periods make a half day of absence, and how many a whole day, in each grade.
#include <vector>

#include "sql/tables/Sql_SysInfo.h"

namespace attendance {
bool EditCutoffsDialog(ReasonsAndCutoffs&);  // true: something was typed
std::vector<int> gradesWithCutoffs();        // grades with students, or all before there are any; the highest first
}  // namespace attendance
