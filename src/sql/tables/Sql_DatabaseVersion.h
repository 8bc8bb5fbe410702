#pragma once
// The version of a school year's tables. The program reads it and never changes it.
#include <cstdint>

#include "sql/connection.h"

struct DatabaseVersion {
  std::int16_t Year = 0;  // the school year's first; 9999: the row for all years
  std::int16_t MajorVersion = 0, MinorVersion = 0;
};
Rc SqlFetchByYear_DatabaseVersion(SqlErrorList&, DatabaseVersion&, int year,
                                  Connection& = SqlDefaultConnection);  // 100: none

constexpr bool DatabaseVersionNewer(const DatabaseVersion& a, const DatabaseVersion& b) {
  return a.MajorVersion != b.MajorVersion ? a.MajorVersion > b.MajorVersion : a.MinorVersion > b.MinorVersion;
}
