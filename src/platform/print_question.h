#pragma once
// What the user is asked before a document is printed.
#include <functional>

#include "platform/print.h"

// Shows only the preview, before something is done that can't be undone. True: the user pressed its button, which says
// what is done.
bool PrintJob_Show(const std::function<void()>& page, const PrintOptions&, std::string_view button);

// While it exists, a print order from the user is carried out only if `goOn` agrees to that many pages.
class BeforePrinting {
 public:
  explicit BeforePrinting(std::function<bool(int pages)> goOn);
  ~BeforePrinting();
  BeforePrinting(const BeforePrinting&) = delete;
  BeforePrinting& operator=(const BeforePrinting&) = delete;
};
