#pragma once
// The date that a dialog proposes: the last one chosen today, otherwise today.
#include "platform/dates.h"

class RecentDate {
 public:
  Seconds1904 proposed() const { return chosenOn_ == Date_Today() ? date_ : Date_Today(); }
  void choose(Seconds1904 date) {
    date_ = date;
    chosenOn_ = Date_Today();
  }

 private:
  Seconds1904 date_ = 0, chosenOn_ = 0;
};
