#pragma once
#include <functional>

// For as long as it lives, the user's order to print is carried out only if `goOn` agrees to so many pages.
class BeforePrinting {
 public:
  explicit BeforePrinting(std::function<bool(int pages)> goOn);
  ~BeforePrinting();
  BeforePrinting(const BeforePrinting&) = delete;
  BeforePrinting& operator=(const BeforePrinting&) = delete;
};
