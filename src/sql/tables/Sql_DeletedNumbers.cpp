#include "sql/tables/Sql_DeletedNumbers.h"

#include "sql/tables/named_columns.h"

namespace {
struct Row {
  FixedText<64> OfTable;
  std::int64_t Number = 0;
};
TableName deletedNumbers("DeletedNumbers");
constexpr auto columns = Numbered<Row>({COLUMN(OfTable), COLUMN(Number, Sql::BigInt)});
const Table<Row> T{deletedNumbers, columns, {1, 2}};

// Where the user may not create tables, numbers are given again.
Rc whereThereIsATable(Rc rc, const SqlErrorList& e) {
  return !SqlSucceeded(rc) && SqlStateToErrorCode(e) == SqlCode::NoSuchTable ? Rc{0} : rc;
}
}  // namespace

Rc SqlRemoveNumbered(SqlErrorList& e, const TableCore& table, const Cond& which) {
  std::vector<Value> args{Arg(table.name())};
  args.insert(args.end(), which.args.begin(), which.args.end());
  const std::string keep = "INSERT IGNORE INTO " + SqlName(T.name()) + " SELECT ?," +
                           SqlName(table.columns().front().name) + " FROM " + SqlName(table.name()) + " WHERE " +
                           which.text;
  const Rc rc = whereThereIsATable(table.connection().run(e, keep, args), e);
  return SqlSucceeded(rc) ? table.remove(e, which) : rc;
}

Rc SqlFetch_DeletedNumbers(SqlErrorList& e, std::vector<std::int64_t>& numbers, std::string_view table) {
  const Rc rc = T.connection().rows(e, "SELECT Number FROM " + SqlName(T.name()) + " WHERE OfTable=?",
                                    std::array{Arg(table)}, [&](auto row) { numbers.push_back(row[0].i); });
  return whereThereIsATable(rc, e);
}

Rc SqlCreateTable_DeletedNumbers(SqlErrorList& e) { return T.create(e); }
