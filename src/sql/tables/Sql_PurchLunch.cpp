// Days on which students bought a meal. Other programs fill these tables; this one creates them.
#include "sql/table.h"

namespace {
struct Row {
  std::uint32_t ref = 0;
  std::int16_t day = 0;
};
constexpr Column<Row> columns[] = {
    col<&Row::ref, Row>(1, "StuRefNum", Sql::BigInt),
    col<&Row::day, Row>(2, "DayIndex", Sql::SmallInt),
};
const Table<Row> Lunch{names::PurchLunch, columns, {1, 2}}, Breakfast{names::PurchBreakfast, columns, {1, 2}};
}  // namespace
