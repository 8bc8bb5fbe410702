#pragma once
// A student's attendance while it is edited. The record keeps the codes of enrollment changes without their days. Here
// each code has its day. It may be missing, or be on a day when membership does not change.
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
  AttendanceRec record() const;  // with the first 20 codes; a change without a code leaves a gap

  void mark(int dayIndex, Halves);
  std::vector<std::string> statusChangeProblems() const;  // as the user is told of them

  std::array<EditedDay, SchoolDayCount> days{};
  std::uint8_t lastLocation = 0;
  AttendanceRec former;  // its codes are kept as stored, unless a change or its code is different
  bool operator==(const EditedYear&) const = default;
};
}  // namespace attendance
