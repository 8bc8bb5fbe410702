#pragma once
// Window: Print STAR Data: licensed staff, their assignments and nonlicensed staff, each on pages of their own.
#include "state/minnesota/star/star_staff.h"

namespace star {
void RunPrintStarData(Parts);
}  // namespace star
