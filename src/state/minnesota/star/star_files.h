#pragma once
// The three STAR files: "LA" licensed staff, "LB" their assignments, "NA" nonlicensed staff.
#include "reports/file_layout.h"
#include "state/minnesota/star/star_staff.h"

namespace star {
FileWriter licensedFile(const Staff&), assignmentsFile(const Staff&), nonlicensedFile(const Staff&);
}  // namespace star
