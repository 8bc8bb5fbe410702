#pragma once
// The graduation standards that another building keeps in its own database.
#include <optional>

namespace graduation {
struct UpdatedStudents {
  int basic = 0, mca = 0, high = 0, narratives = 0;
  bool operator==(const UpdatedStudents&) const = default;
};

// Reads over SqlSecondConnection, and adds what the open building's students lack. A different narrative replaces
// theirs. Writes all or nothing. None: the user has been told. The caller holds Lock_Standards.
std::optional<UpdatedStudents> ImportStandardsFrom2ndBuilding();
}  // namespace graduation
