#pragma once
// The buildings in the order in which users' rights are kept. Every school year has the same.
#include <cstdint>
#include <vector>

#include "sql/errors.h"

struct BuildingRow {
  std::int16_t Place = 0;  // in BuildingTable, from 1
  std::int32_t Number = 0;
};
Rc SqlFetchAll_Buildings(SqlErrorList&, std::vector<BuildingRow>&);  // none: the database is older than the table
Rc SqlInsert_Buildings(SqlErrorList&, const std::vector<BuildingRow>&);
