#pragma once
#include <algorithm>

#include "session/login.h"
#include "session/session.h"
#include "session/student_index.h"

// Does the work in the sample's high school. Other cases run in its first building.
template <auto Work>
void inHighSchool() {
  constexpr int highSchool = 3;
  OpenBuilding(std::min(highSchool, BuildingCount - 1));
  Work();
  OpenBuilding(1);
}
