#pragma once
// What windows, printouts and the state's file all say about an incident's removals.
#include <string>

#include "session/codes/wisconsin_codes.h"
#include "sql/tables/Sql_Removals.h"

namespace wisconsin {
inline constexpr char NoIncidentType[] = "XX", Expulsion[] = "EX";

inline bool isExpulsion(const RemovalRec_WI& removal) { return removal.Type == Expulsion; }
inline bool mayReturnThisYear(const RemovalRec_WI& removal) {
  return isExpulsion(removal) && removal.Year == CurrentSchoolYear + 1;
}
inline std::string returnYearOf(const RemovalRec_WI& removal) {
  return isExpulsion(removal) ? std::to_string(removal.Year) : "";
}
inline std::string modifiedTermOf(const RemovalRec_WI& removal) {
  return RemovalModifiedTerm_WI().text(removal.ModifiedTermCode);
}
inline std::string englishLevelOf(const RemovalRec_WI& removal) {
  return std::to_string(removal.EnglishProfCode ? removal.EnglishProfCode : 7);
}
template <bool RemovalRec_WI::*Flag>
std::string flagOf(const RemovalRec_WI& removal) {
  return removal.*Flag ? "Y" : "N";
}
}  // namespace wisconsin
