#include "forms/designer/form_grids.h"

#include "forms/card_items.h"

namespace forms {
namespace {
constexpr int textHeight = 15;
Rect textAt(int left, int top, int width) { return {left, top, left + width, top + textHeight}; }

constexpr struct {
  char figure;
  int top;
} attendanceRows[] = {{'P', 33}, {'A', 49}, {'T', 65}};
}  // namespace

std::vector<FormItem> EthnicityGrid(const FormType& type) {
  std::vector<FormItem> items;
  for (int top = 3; const char* text : {"1 - Am. Indian", "2 - Asian or Pacific Isl.", "3 - Hispanic",
                                        "4 - Black (non-Hispanic)", "5 - White (caucasian)"}) {
    items.push_back({.kind = type.text, .rect = textAt(5, top, 135), .text = text});
    top += 18;
  }
  items.push_back({.kind = type.rectangle, .rect = {0, 0, 144, 94}});
  return items;
}

bool PlaceEthnicityGrid(FormEditor& editor, const Rect& drop) {
  editor.addAll({drop.left, drop.top}, EthnicityGrid(editor.form().type));
  return true;
}

std::vector<FormItem> AttendanceGrid(const FormType& type, GridOf grid) {
  const bool quarters = grid == GridOf::Quarters;
  std::vector<std::string> terms = {"T1", "T2", "T3"};
  if (quarters) terms = {"Q1", "Q2", "Q3", "Q4"};
  if (&type == &ReportCardForms) terms.emplace_back("Yr");
  const int columns = static_cast<int>(terms.size());
  const auto leftOf = [](int column) { return 79 + 29 * column; };
  const auto cell = [&](int column, int top) { return textAt(leftOf(column), top, 28); };

  std::vector<FormItem> items = {{.kind = type.rectangle, .rect = {0, 0, leftOf(columns) + 3, 86}}};
  for (const auto& row : attendanceRows)
    for (int column = 0; const std::string& term : terms)
      items.push_back({.kind = type.attendance,
                       .rect = cell(column++, row.top),
                       .alignment = AlignedCenter,
                       .frame = 1,
                       .attendance = {row.figure, 'B', term}});
  items.push_back({.kind = type.text,
                   .rect = textAt(quarters ? 61 : 46, 3, 84),
                   .alignment = AlignedCenter,
                   .value2 = 1,
                   .text = "Attendance"});
  for (int column = 0; const std::string& term : terms)
    items.push_back({.kind = type.text,
                     .rect = cell(column++, 18),
                     .alignment = AlignedCenter,
                     .text = term == "Yr" ? "Total" : term});
  for (const auto& row : attendanceRows)
    items.push_back({.kind = type.text, .rect = textAt(9, row.top, 69), .text = AttendanceFigureName(row.figure)});
  return items;
}

}  // namespace forms
