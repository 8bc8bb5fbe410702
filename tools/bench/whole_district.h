#pragma once
#include "session/session.h"

// The district's students: the other cases work in its first building.
class WholeDistrict {
 public:
  WholeDistrict() { BuildingSelectedFlags.fill(1); }
  ~WholeDistrict() { BuildingSelectedFlags = before_; }
  WholeDistrict(const WholeDistrict&) = delete;
  WholeDistrict& operator=(const WholeDistrict&) = delete;

 private:
  decltype(BuildingSelectedFlags) before_ = BuildingSelectedFlags;
};
