#pragma once
// The staff as STAR, the state's report on them, wants them.
#include <optional>
#include <string>
#include <vector>

#include "sql/tables/Sql_Staff.h"

namespace star {
struct LicensedPerson : LicensedStaffRec {
  std::vector<StaffAssignmentRec> assignments;  // as they were entered
};
struct Staff {
  std::vector<LicensedPerson> licensed;
  std::vector<NonlicensedStaffRec> nonlicensed;
};

struct Parts {  // of which files are written, or lists printed
  bool licensed = true, assignments = true, nonlicensed = true;
  bool operator==(const Parts&) const = default;
};

enum class Order { AsEntered, ByName };
std::optional<Staff> LoadStarStaff(Parts, Order);  // none: the user has been told

std::string nameOf(const StaffPerson&);  // "Olson, Ann"
bool HasStaffRace(const StaffPerson&);   // Hispanic is no race
char StaffRaceCode(const StaffPerson&);  // H; M: several races; I, A, B, P, W; blank: none
}  // namespace star
