#pragma once
// The figures above a list: of its tests, days absent, times tardy and GPA. A student counts once, however many rows
// show him or her, and so does a test result.
#include <string>
#include <vector>

#include "lists/run/list_run.h"

struct ListStatLine {
  std::string label;
  double minimum = 0, maximum = 0, mean = 0, median = 0;
};
std::vector<ListStatLine> ListStats_Summarise(const ListDefinition&, const ListRun&);  // in the order of the criteria
