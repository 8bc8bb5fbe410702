#pragma once
// What stands between a document and its printing.
#include <functional>

#include "platform/print.h"

// The preview alone, before something is done that can't be undone. True: its button was pressed, which says what is
// done.
bool PrintJob_Show(const std::function<void()>& page, const PrintOptions&, std::string_view button);

// For as long as it lives, the user's order to print is carried out only if `goOn` agrees to so many pages.
class BeforePrinting {
 public:
  explicit BeforePrinting(std::function<bool(int pages)> goOn);
  ~BeforePrinting();
  BeforePrinting(const BeforePrinting&) = delete;
  BeforePrinting& operator=(const BeforePrinting&) = delete;
};
