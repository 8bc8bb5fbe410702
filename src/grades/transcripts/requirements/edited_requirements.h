#pragma once
// Window: what a class needs to graduate, as both of its editors change it.
#include "grades/transcripts/graduation_requirements.h"
#include "session/draft.h"

namespace requirements {
class EditedRequirements : public Draft<GraduationRequirements> {
 public:
  explicit EditedRequirements(int gradYear);
  bool save();  // makes the table of that year, if there is none
};
}  // namespace requirements
