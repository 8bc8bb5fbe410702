#include "office/maintenance/column_progress.h"

#include <algorithm>

#include "platform/progress.h"

Rc SetColumnWithProgress(SqlErrorList& e, const TableName& table, const char* column,
                         std::span<const StudentValue> values, ColumnRows rows) {
  constexpr std::size_t atOnce = 2000;
  Progress progress("Changing students...", values.size() > atOnce ? static_cast<int>(values.size()) : 0);
  for (std::size_t done = 0; done < values.size(); done += atOnce) {
    progress.Set(static_cast<int>(done));
    const auto batch = values.subspan(done, std::min(atOnce, values.size() - done));
    if (const Rc rc = SqlSetColumn(e, table, column, batch, rows); !SqlSucceeded(rc)) return rc;
  }
  return 0;
}
