#pragma once
// Window: records contain the numbers of codes, so renaming a code changes what all of them say. The user is asked each
// time, until they answer Yes once in a window. After a No, the code keeps its name, and nothing is saved yet.
#include <utility>

#include "platform/alerts.h"
#include "platform/text.h"

class RenamingQuestion {
 public:
  explicit RenamingQuestion(std::string names) : names_(std::move(names)) {}  // "grade names"

  bool mayBecome(std::string_view before, std::string_view typed) {
    const std::string name = Str_Trim(before);
    if (isAgreed_ || name.empty() || name == Str_Trim(typed)) return true;
    isAgreed_ =
        Alert_Question(Alert::YesNo, {"Warning!  Do not change existing " + names_ +
                                      " during the school year.\n\nChange \"" + name + "\" anyway?"}) == Answer::Yes;
    return isAgreed_;
  }

 private:
  std::string names_;
  bool isAgreed_ = false;
};
