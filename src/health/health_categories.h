#pragma once
// The 30 categories of a health history, and what an entry's two fields mean in each. A workstation can have its own
// names and order for them.
#include <string>

#include "sql/tables/Sql_HealthHistory.h"

constexpr int HealthCategoryCount = 30;
int GetHealthHistoryCategoryType(int position);            // from 1; any other position counts as 1
int HealthCategoryPosition(int recordType);                // 0: there is no such category
std::string GetHealthHistoryCategoryName(int recordType);  // empty: there is none
bool GetHealthCategoryOrientation(int recordType);         // for eyes and ears: field A is the right one

struct HealthFieldTexts {
  std::string a, b;
};
HealthFieldTexts GetHealthFieldTags(int recordType);              // "H:" and "W:"
HealthFieldTexts HealthRowDisplayTexts(const HealthHistoryRec&);  // without the tags; codes as their texts
