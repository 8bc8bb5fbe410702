#pragma once
// Window: chooses one activity or one special commendation by its name. None: canceled.
#include "activities/activity_data.h"

namespace activities {
std::optional<ActivityDef> SelectActivityDialog(const std::vector<ActivityDef>&);
std::optional<CommendationDef> SelectCommendationDialog(const std::vector<CommendationDef>&);
}  // namespace activities
