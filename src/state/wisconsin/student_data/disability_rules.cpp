#include "state/wisconsin/student_data/disability_rules.h"

#include "session/codes/student_codes.h"
#include "session/session.h"

std::set<int> SecondaryDisabilities(const GeneralStudentRow& general) {
  std::set<int> chosen;
  for (const auto place : SecondaryDisabilityPlaces)
    if (general.*place) chosen.insert(general.*place);
  return chosen;
}

std::string DisabilityFault(const std::set<int>& secondary, int primary) {
  constexpr int cognitive = 2, learning = 6;
  const auto has = [&](int code) { return primary == code || secondary.contains(code); };
  if (secondary.contains(primary))
    return Fmt(
        "%s can not also be a secondary disability because it is already the primary disability for this student.",
        DisabilityCode().desc(primary).c_str());
  if (StateSelector == Wisconsin && has(cognitive) && has(learning))
    return "Cognitively Disabled and Learning Disabled cannot be paired for a student.";
  return "";
}
