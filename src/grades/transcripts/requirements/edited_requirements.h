#pragma once
// Window: what a class needs to graduate, as its two editors change it.
#include "grades/transcripts/graduation_requirements.h"
#include "session/draft.h"

namespace requirements {
class EditedRequirements : public Draft<GraduationRequirements> {
 public:
  explicit EditedRequirements(int gradYear);
  bool save();  // creates that year's table if there is none
};
}  // namespace requirements
