#pragma once
// What is where in the lines of each type of file. The layouts are in layouts/; result_file.cpp reads them all.
#include <functional>

#include "testscores/import/result_file.h"

namespace testscores {
// A line, split up. Missing values are empty.
struct ResultLine : ResultRecord {
  std::string dateText, otherDateText, year, level, testName, testType, subject, className;
  std::vector<std::vector<std::string>> values;  // by group and item
  std::string_view value(int group, int item) const;

  void addScore(std::string_view code, std::string_view score, std::string_view comment = {});
  std::vector<LineProblem> problems;
  bool leftOut = false;
  std::string refusesFile;  // the message, if the line shows that nothing may be imported
};

// `at` counts from 1: characters of a fixed line, otherwise fields. Keeps up to `width` characters.
struct Cell {
  std::string ResultLine::*to;
  int at, width;
  enum Blanks { Kept, Trimmed } blanks = Kept;  // at the text's end
};
struct ValueRun {  // `count` items of a group, at equal distances
  int group, firstItem, count, at, width, step;
};

struct ResultLayout {
  char delimiter = 0;  // 0: fixed lines
  bool hasHeadings = false;
  int length = 0;                                                 // characters or fields of a complete line
  enum OtherLengths { Longer, Any, None } otherLengths = Longer;  // allowed for lines; the first is never shorter
  std::vector<Cell> cells;
  std::vector<ValueRun> runs;
  std::function<void(ResultLine&)> interpret;  // makes the date and the scores

  // For fixed lines: "You are attempting to import <results>", "does not seem to contain <test> Test Results".
  const char *results = "", *test = "";
  const char* noRecords = "There was a problem reading the test result file.";
};

// Some layouts depend on the file's first line. None: the file is refused, and `file` says why.
using LayoutOfFile = std::optional<ResultLayout>(const std::string& text, const TestImportContext&, ResultFile& file);
LayoutOfFile ActLayout, ExploreLayout, PlanLayout, SatLayout, SatSubjectLayout, IowaTestsLayout, DsrLayout, NweaLayout,
    DibelsLayout;

// Helpers for layouts.
inline constexpr char NoHeadingsText[] = "Unable to parse in the header line for this test score file.";
char TabOrComma(std::string_view text);  // whichever it has more of
std::vector<std::string> FirstLineOf(const std::string& text, char delimiter);
int NumberAt(std::string_view text, std::size_t from, std::size_t digits);  // from: 0-based; gives 0 past the end
Seconds1904 DateOf(int year, int month, int day);                           // 0: there is no such day
}  // namespace testscores
