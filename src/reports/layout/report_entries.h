#pragma once
// Window: what a Report has recorded, and how it gets onto pages. Reports themselves use table_report.h.
#include <vector>

#include "reports/table_report.h"

namespace reports {

struct Entry {
  enum Kind { Row, Line, Gap, Heading, Foot, NewPage } kind;
  std::vector<ReportCell> cells = {};  // Row
  std::vector<ReportLine> lines = {};  // Line, Heading, Foot; the titles of NewPage
  double gap = 0;                      // in lines
  bool withNext = false;               // no page ends after it
  bool onEveryPage = false;

  bool isFiller() const { return kind == Gap || (kind == Line && lines.front().rule); }
};

struct Section {  // one table
  ReportDescription description;
  std::vector<TableText::Column> columns;
  std::vector<Entry> entries = {};
};

void drawSections(const std::vector<Section>&);

}  // namespace reports
