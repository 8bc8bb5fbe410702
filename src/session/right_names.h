#pragma once
// The 13 rights and their levels, as users read them and as a PrivilegeSet keeps them.
#include <array>
#include <cstdint>

#include "session/rights.h"

enum class RightLevel : std::uint8_t { MakeChanges = 1, ReadOnly, NoAccess };
inline constexpr std::array RightLevelNames{"Make Changes", "Read Only", "No Access"};

struct NamedRight {
  const char* name;
  std::uint8_t PrivilegeSet::*level;

  constexpr const char* levelName(const PrivilegeSet& rights) const {
    const std::size_t n = rights.*level - 1u;
    return n < RightLevelNames.size() ? RightLevelNames[n] : RightLevelNames.back();
  }
};
inline constexpr NamedRight NamedRights[] = {  // in the order of `Right`
    {"Attendance", &PrivilegeSet::Attendance},
    {"Schedules", &PrivilegeSet::Schedules},
    {"Grades", &PrivilegeSet::Grades},
    {"Period Attendance", &PrivilegeSet::PeriodAttendance},
    {"Health", &PrivilegeSet::Health},
    {"Discipline", &PrivilegeSet::Discipline},
    {"State Reporting", &PrivilegeSet::StateReporting},
    {"Student General Data", &PrivilegeSet::StudentGeneralData},
    {"Lunch", &PrivilegeSet::Lunch},
    {"Activities", &PrivilegeSet::Activities},
    {"Passwords", &PrivilegeSet::Passwords},
    {"Sensitive", &PrivilegeSet::Sensitive},
    {"Standards and Benchmarks", &PrivilegeSet::StandardsAndBenchmarks}};

constexpr const char* NameOfRight(Right right) { return NamedRights[static_cast<std::size_t>(right) - 1].name; }

constexpr PrivilegeSet Rights_AllAt(RightLevel level) {
  PrivilegeSet rights;
  for (const NamedRight& right : NamedRights) rights.*right.level = static_cast<std::uint8_t>(level);
  return rights;
}
