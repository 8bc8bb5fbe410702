#pragma once
// Window: where the columns of a report's table are on the page, and its headings and rows in those places.
#include <vector>

#include "reports/layout/report_entries.h"
#include "reports/layout/strips.h"

namespace reports {

class TableGrid {
 public:
  explicit TableGrid(const Section&);  // measures all its rows

  Extent extent() const;            // of the whole table; without columns, of the page
  void addHeadings(Strips&) const;  // nothing if no column has a title
  void addRow(Strips&, const std::vector<ReportCell>&) const;

 private:
  Extent extentOf(std::size_t first, std::size_t count) const;
  void put(Strips&, std::size_t line, Extent, Align, Face, std::string text) const;

  const std::vector<TableText::Column>& columns_;
  std::vector<Extent> places_;
  int typeSize_ = 0;  // as in Strip
};

}  // namespace reports
