#pragma once
// Window: what an import, an export or a check has found, line by line: the user reads it, and can print or save it.
#include <functional>
#include <string>
#include <vector>

struct ResultList {
  std::string title, text;   // of the window; above the list
  std::string printedTitle;  // below the report header of every page
  std::string fileName;      // proposed for a text file of the rows; empty: none is offered
  std::vector<std::string> rows;
  std::string none;  // shown in the list when there are no rows; nothing can be printed then
  int pageRows = 52;
  std::function<void()> whenShown;  // for a message about the rows
};
void RunResultList(const ResultList&);
void ResultList_Print(const ResultList&);  // a page procedure, for printing without the window
