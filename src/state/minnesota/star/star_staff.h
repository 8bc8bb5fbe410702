#pragma once
// The staff data for STAR, the state's staff report.
#include <optional>
#include <string>
#include <vector>

#include "sql/tables/Sql_Staff.h"

namespace star {
struct LicensedPerson : LicensedStaffRec {
  std::vector<StaffAssignmentRec> assignments;  // in the order of entry
};
struct Staff {
  std::vector<LicensedPerson> licensed;
  std::vector<NonlicensedStaffRec> nonlicensed;
};

struct Parts {  // which files to write, or lists to print
  bool licensed = true, assignments = true, nonlicensed = true;
  bool operator==(const Parts&) const = default;
};

enum class Order { AsEntered, ByName };
std::optional<Staff> LoadStarStaff(Parts, Order);  // none: the user has been told

std::string nameOf(const StaffPerson&);  // "Olson, Ann"
bool HasStaffRace(const StaffPerson&);   // Hispanic doesn't count
char StaffRaceCode(const StaffPerson&);  // H; M: several races; I, A, B, P, W; blank: none
}  // namespace star
