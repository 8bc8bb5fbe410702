#pragma once
// Columns of rows, declared once for lists on the screen, printed tables and text files.
#include <functional>
#include <string>
#include <vector>

#include "platform/basics.h"

enum class LongText { Shorten, Wrap };

template <class Row>
struct ListColumn {
  std::string title;  // its lines end with '\n'
  int chars = 0;      // in average characters; 0: the rest of the width
  Align align = Align::Left;
  std::function<std::string(const Row&)> text;
  // On paper only:
  std::string group = {};  // shown once above neighboring columns with the same group
  LongText longText = LongText::Shorten;
};

// The same table without its row type. It refers to the columns and rows it was made from.
struct TableText {
  struct Column {
    std::string title;
    int chars;
    Align align;
    std::string group = {};
    LongText longText = LongText::Shorten;
  };
  std::vector<Column> columns;
  int rows = 0;
  std::function<std::string(int row, int column)> text;
};

template <class Row>
std::vector<TableText::Column> Headings_Of(const std::vector<ListColumn<Row>>& columns) {
  std::vector<TableText::Column> headings;
  for (const auto& c : columns) headings.push_back({c.title, c.chars, c.align, c.group, c.longText});
  return headings;
}

template <class Row>
TableText Table_Of(const std::vector<ListColumn<Row>>& columns, const std::vector<Row>& rows) {
  TableText table;
  table.columns = Headings_Of(columns);
  table.rows = static_cast<int>(rows.size());
  table.text = [&columns, &rows](int row, int column) { return columns[column].text(rows[row]); };
  return table;
}
template <class Row>
TableText Table_Of(const std::vector<ListColumn<Row>>&&, const std::vector<Row>&) = delete;
template <class Row>
TableText Table_Of(const std::vector<ListColumn<Row>>&, const std::vector<Row>&&) = delete;
