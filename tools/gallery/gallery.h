#pragma once
// A form's window with plausible texts in it, and what is wrong with it.
#include <string>
#include <vector>

#include "platform/lists.h"
#include "platform/qt/ui.h"

struct Variant {  // of a form, as some users see it
  std::string name;
  std::function<void()> arrange;
};
std::vector<Variant> VariantsOf(int form);

std::vector<CellList> FillItems(DlgWindow&);            // keep them: they are the rows of its lists
std::vector<std::string> FindFaults(const DlgWindow&);  // of what is visible
