#pragma once
// Window: records hold the numbers of codes, so that another name changes what all of them say. Who gives a code one is
// warned, once in a window.
#include <utility>

#include "platform/alerts.h"
#include "platform/text.h"

class RenamingWarning {
 public:
  explicit RenamingWarning(std::string names) : names_(std::move(names)) {}  // "grade names"

  void operator()(std::string_view before, std::string_view typed) {
    const std::string name = Str_Trim(before);
    if (!name.empty() && name != Str_Trim(typed) && !std::exchange(given_, true))
      WarningBox("Warning!  Do not change existing " + names_ + " during the school year.");
  }

 private:
  std::string names_;
  bool given_ = false;
};
