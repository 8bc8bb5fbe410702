#include "sql/tables/Sql_SequenceNumbers.h"

#include "sql/tables/named_columns.h"

namespace {
struct Row {
  std::int16_t ISES_ISL = 0, WSN_Loc = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN(ISES_ISL), COLUMN(WSN_Loc)});
const Table<Row> T{names::SequenceNumbers, columns, {}};

std::int16_t& numberOf(Row& row, SequenceNumber which) {
  return which == SequenceNumber::ISES_ISL ? row.ISES_ISL : row.WSN_Loc;
}
}  // namespace

Rc SqlGetValue_SequenceNumbers(SqlErrorList& e, std::int32_t& value, SequenceNumber which, bool lock) {
  Row row;
  Rc rc = T.one(e, {.lock = lock}, row);
  if (SqlIsNoData(rc)) rc = T.insert(e, row);  // a new table
  if (SqlSucceeded(rc)) value = numberOf(row, which);
  return rc;
}

Rc SqlSetValue_SequenceNumbers(SqlErrorList& e, std::int32_t value, SequenceNumber which) {
  Row row;
  numberOf(row, which) = static_cast<std::int16_t>(value);
  return T.update(e, row, {}, std::array{static_cast<std::int16_t>(which)});
}
