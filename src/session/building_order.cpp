#include "session/building_order.h"

#include <algorithm>

#include "platform/text.h"
#include "session/session.h"
#include "sql/tables/Sql_Buildings.h"

Rc BuildingOrder_Check(SqlErrorList& e, std::string& fault) {
  std::vector<BuildingRow> known;
  const Rc rc = SqlFetchAll_Buildings(e, known);
  for (const auto& [place, number] : known)
    for (int index = 1; index < BuildingCount; ++index)
      if ((index == place) != (BuildingNumberAt(index) == number) && fault.empty())
        fault = Fmt(
            "District.ini names %s, number %d, as building %d. In the district's database building %d is number %d. "
            "Users' rights depend on this order. Please use the district's own District.ini.\n\n"
            "If %d was mistyped when the database was made, step 5 in docs/administration.md tells how to correct it.",
            BuildingTable[static_cast<std::size_t>(index)].Name.c_str(), BuildingNumberAt(index), index, place, number,
            number);
  return rc;
}

Rc BuildingOrder_Keep(SqlErrorList& e) {
  std::vector<BuildingRow> known, added;
  const Rc rc = SqlFetchAll_Buildings(e, known);
  for (int index = 1; index < BuildingCount; ++index)
    if (std::ranges::find(known, index, &BuildingRow::Place) == known.end())
      added.push_back({static_cast<std::int16_t>(index), BuildingNumberAt(index)});
  return SqlSucceeded(rc) && !added.empty() ? SqlInsert_Buildings(e, added) : rc;
}
