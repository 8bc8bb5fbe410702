// Days on which students bought a meal. Other programs fill these tables; this one creates them.
#include "sql/tables/named_columns.h"

namespace {
struct Row {
  std::uint32_t StuRefNum = 0;
  std::int16_t DayIndex = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN(StuRefNum, Sql::BigInt), COLUMN(DayIndex)});
const Table<Row> Lunch{names::PurchLunch, columns, {1, 2}}, Breakfast{names::PurchBreakfast, columns, {1, 2}};
}  // namespace
