#pragma once
// A student's attendance while it is edited. The record keeps the codes of enrollment changes without their days; here
// each stands on its day, and may be missing or stand where membership does not change.
#include <optional>
#include <string>
#include <vector>

#include "students/records/attendance_record.h"

namespace attendance {
struct EditedDay {
  std::uint8_t code = 0;
  std::optional<int> entry, withdrawal;
  bool operator==(const EditedDay&) const = default;
};

struct EditedYear {
  EditedYear() = default;
  explicit EditedYear(const AttendanceRec&);
  AttendanceRec record() const;  // with the first twenty codes; a change without one leaves its place free

  void mark(int dayIndex, Halves);
  std::vector<std::string> statusChangeProblems() const;  // as the user is told of them

  std::array<EditedDay, SchoolDayCount> days{};
  std::uint8_t lastLocation = 0;
  AttendanceRec former;  // its codes stay as they are stored, unless a change or its code is another
  bool operator==(const EditedYear&) const = default;
};
}  // namespace attendance
