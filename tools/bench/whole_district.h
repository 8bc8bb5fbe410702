#pragma once
#include "session/session.h"

// Selects all of the district's buildings. Other cases work in the first one.
class WholeDistrict {
 public:
  WholeDistrict() { BuildingSelectedFlags.fill(1); }
  ~WholeDistrict() { BuildingSelectedFlags = before_; }
  WholeDistrict(const WholeDistrict&) = delete;
  WholeDistrict& operator=(const WholeDistrict&) = delete;

 private:
  decltype(BuildingSelectedFlags) before_ = BuildingSelectedFlags;
};
