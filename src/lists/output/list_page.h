#pragma once
// Window: the pages of a list, whatever its fields. A narrow list is printed in blocks side by side, down one and then
// the next; a wide one continues in indented lines. Positions and widths are in characters.
#include <functional>
#include <string>
#include <vector>

#include "lists/definition/criterion_texts.h"
#include "lists/run/list_statistics.h"
#include "platform/basics.h"

struct ListPageCell {
  std::string heading;
  std::function<std::string(int row)> text;  // none: only the heading is shown
  Align align = Align::Left;
  double at = 0;            // from the column's left edge to where the text starts or, right-aligned, ends
  bool dotForZero = false;  // unless the list has indented lines
};

struct ListPageColumn {
  int width = 0;
  std::vector<ListPageCell> cells;
  bool isParagraph = false;  // wrapped, up to the page's edge
};

struct ListPage {
  std::string title;
  std::vector<std::string> sorts{};
  std::vector<CriterionHeading> ranges{};
  std::vector<ListStatLine> statistics{};
  std::vector<ListPageColumn> columns{};
  int rows = 0;
  int blocks = 1;  // at most, if they fit on the paper
  bool numbered = false;
  std::function<void()> drawHeader{};  // instead of title, sorts, ranges and statistics
};

// For page procedures.
void ListPage_DrawHeader(const ListPage&);  // down to the statistics
void ListPage_DrawRows(const ListPage&);    // on as many pages as it takes, each with the header and the headings
