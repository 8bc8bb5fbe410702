#pragma once
// The figures above a list, for its tests, days absent, times tardy and GPA. Each student counts once, no matter how
// many rows they have, and so does each test result.
#include <string>
#include <vector>

#include "lists/run/list_run.h"

struct ListStatLine {
  std::string label;
  double minimum = 0, maximum = 0, mean = 0, median = 0;
};
std::vector<ListStatLine> ListStats_Summarise(const ListDefinition&, const ListRun&);  // in the order of the criteria
