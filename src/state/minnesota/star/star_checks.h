#pragma once
// What the state would refuse in the STAR files. Some limits differ from those of the staff windows.
#include "state/minnesota/star/star_staff.h"

namespace star {
std::vector<std::string> checkStaff(const Staff&);
}  // namespace star
