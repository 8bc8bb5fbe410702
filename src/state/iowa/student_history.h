#pragma once
// Window: a student's "Removal" or "Enrollment" history on paper and in a text file.
#include <string>
#include <vector>

#include "platform/columns.h"
#include "platform/print.h"
#include "sql/tables/Sql_Students.h"

struct HeadingGroup {  // stands above the titles of these columns, counted from 0
  std::size_t first, last;
  std::string title;
};
struct HistoryPage {
  TableText table;  // its columns share the width of the page by their characters; titles have at most two lines
  std::vector<HeadingGroup> groups = {};
  PageSetup setup = {};
};

// Shows the preview, whose user may prefer the file.
void PrintStudentHistory(const std::string& kind, const StudentSummaryRecord&, const HistoryPage&,
                         const TableText& filed);
