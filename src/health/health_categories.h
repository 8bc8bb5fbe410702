#pragma once
// The 30 categories of a health history, and how an entry's two fields read in each. A workstation may have given
// them names and an order of its own.
#include <string>

#include "sql/tables/Sql_HealthHistory.h"

constexpr int HealthCategoryCount = 30;
int GetHealthHistoryCategoryType(int position);            // from 1; the first one's for any other
int HealthCategoryPosition(int recordType);                // 0: there is no such category
std::string GetHealthHistoryCategoryName(int recordType);  // empty: there is none
bool GetHealthCategoryOrientation(int recordType);         // of eyes and ears: field A is the right one

struct HealthFieldTexts {
  std::string a, b;
};
HealthFieldTexts GetHealthFieldTags(int recordType);              // "H:" and "W:"
HealthFieldTexts HealthRowDisplayTexts(const HealthHistoryRec&);  // without the tags; codes as their texts
