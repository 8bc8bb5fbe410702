#pragma once
// Window: what the two windows of Edit Period Attendance share: the students or days that have marks, those that can be
// added, and the marks of the one that is shown.
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "attendance/periods/edit/student_periods.h"
#include "platform/dialogs.h"

namespace periods {
enum : ItemId { add = OK, find = 1101, offeredList = 2602 };  // in both forms

// How the two windows differ.
struct PeriodView {
  std::function<std::optional<std::vector<StudentDay>>()> active;  // none: the user has been told
  std::function<std::string(const StudentDay&)> text;
  std::function<std::optional<StudentDay>()> offered;  // the one selected in the second list
  std::function<bool(ItemId)> typeAhead;
  const char *nonmember, *none;
  std::function<void()> followOthers{};  // as others may add students or change their numbers
};

void RunPeriodWindow(Dialog, PeriodView, const SchoolCalendar&);
}  // namespace periods
