#pragma once
// The graduation standards that another building keeps in a database of its own.
#include <optional>

namespace graduation {
struct UpdatedStudents {
  int basic = 0, mca = 0, high = 0, narratives = 0;
  bool operator==(const UpdatedStudents&) const = default;
};

// Reads over SqlSecondConnection, and adds what the open building's students lack; a different narrative replaces
// theirs. Everything is written or, and then the user has been told, nothing. The caller holds Lock_Standards.
std::optional<UpdatedStudents> ImportStandardsFrom2ndBuilding();
}  // namespace graduation
