#include "sql/odbc.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <cstring>
#include <tuple>
#include <utility>

namespace {
constexpr std::size_t batchRows = 2000, batchBytes = 1 << 19, resultBytes = 1 << 16;

std::pair<SQLSMALLINT, SQLSMALLINT> types(Sql type) {
  switch (type) {
    case Sql::SmallInt:
    case Sql::Integer:
    case Sql::BigInt:
    case Sql::UBigInt:
    case Sql::Boolean: return {SQL_C_SBIGINT, SQL_BIGINT};
    case Sql::Float:
    case Sql::Double: return {SQL_C_DOUBLE, SQL_DOUBLE};
    case Sql::Blob:
    case Sql::MediumBlob: return {SQL_C_BINARY, SQL_LONGVARBINARY};
    default: return {SQL_C_CHAR, SQL_VARCHAR};
  }
}

std::string_view raw(const void* at) { return {static_cast<const char*>(at), 8}; }

// The bytes to send. `made` keeps those that the value itself does not hold.
std::string_view bytesOf(const Value& v, std::string& made) {
  switch (types(v.type).first) {
    case SQL_C_SBIGINT: return raw(&v.i);
    case SQL_C_DOUBLE: return raw(&v.d);
    default: break;
  }
  if (v.null) return {};
  if (v.type == Sql::Char) return made.assign(v.i ? 1 : 0, static_cast<char>(v.i));
  if (v.type != Sql::Date && v.type != Sql::DateTime) return v.s;
  // As text: the driver refuses a structure with the zero date.
  const DateTimeFields f = v.t ? Date_SecondsToRecord(v.t) : DateTimeFields{};
  made = Fmt("%04d-%02d-%02d", f.year, f.month, f.day);
  if (v.type == Sql::DateTime) made += Fmt(" %02d:%02d:%02d", f.hour, f.minute, f.second);
  return made;
}
}  // namespace

namespace sql_detail {
bool Parameters::fits(std::span<const Value> row) const {
  if (rows_ == 0) return true;
  std::size_t width = 0;
  for (std::size_t n = 0; n < row.size(); ++n) {
    if (columns_[n].c != types(row[n].type).first) return false;
    width += std::max({columns_[n].widest, row[n].s.size(), std::size_t{8}});
  }
  return rows_ < batchRows && width * (rows_ + 1) <= batchBytes;
}

void Parameters::add(std::span<const Value> row) {
  std::string made;
  for (std::size_t n = 0; n < row.size(); ++n) {
    Column& column = columns_[n];
    if (rows_ == 0) std::tie(column.c, column.sql) = types(row[n].type);
    const std::string_view bytes = bytesOf(row[n], made);
    column.values += bytes;
    column.lengths.push_back(row[n].null ? SQL_NULL_DATA : static_cast<SQLLEN>(bytes.size()));
    column.widest = std::max(column.widest, bytes.size());
  }
  ++rows_;
}

bool Parameters::bind(SQLHSTMT statement) {
  if (!SQL_SUCCEEDED(SQLSetStmtAttr(statement, SQL_ATTR_PARAMSET_SIZE,
                                    reinterpret_cast<void*>(std::max<std::size_t>(rows_, 1)), 0)))
    return false;
  for (std::size_t n = 0; n < columns_.size(); ++n) {
    Column& column = columns_[n];
    column.spread(rows_);
    const auto width = static_cast<SQLLEN>(std::max<std::size_t>(column.widest, 1));
    if (!SQL_SUCCEEDED(SQLBindParameter(statement, static_cast<SQLUSMALLINT>(n + 1), SQL_PARAM_INPUT, column.c,
                                        column.sql, static_cast<SQLULEN>(width), 0, column.values.data(), width,
                                        column.lengths.data())))
      return false;
  }
  return true;
}

// The driver expects the values of many rows at equal distances.
void Parameters::Column::spread(std::size_t rows) {
  if (rows == 1 || values.size() == rows * widest) return;
  std::string apart(rows * std::max<std::size_t>(widest, 1), '\0');
  for (std::size_t row = 0, from = 0; row < rows; ++row) {
    const auto length = static_cast<std::size_t>(std::max<SQLLEN>(lengths[row], 0));
    std::copy_n(values.data() + from, length, apart.data() + row * widest);
    from += length;
  }
  values = std::move(apart);
}

void Parameters::clear() {
  for (Column& column : columns_) {
    column.values.clear();
    column.lengths.clear();
    column.widest = 0;
  }
  rows_ = 0;
}

std::size_t Parameters::bytes() const {
  std::size_t sum = 0;
  for (const Column& column : columns_) sum += column.values.size() + column.lengths.size();
  return sum;
}

Result::Column Result::shape(SQLSMALLINT type, SQLULEN size) {
  switch (type) {
    case SQL_BIT:
    case SQL_TINYINT:
    case SQL_SMALLINT:
    case SQL_INTEGER:
    case SQL_BIGINT: return {SQL_C_SBIGINT, 8};
    case SQL_REAL:
    case SQL_FLOAT:
    case SQL_DOUBLE: return {SQL_C_DOUBLE, 8};
    case SQL_TYPE_DATE:
    case SQL_TYPE_TIMESTAMP: return {SQL_C_TYPE_TIMESTAMP, sizeof(SQL_TIMESTAMP_STRUCT)};
    case SQL_DECIMAL:
    case SQL_NUMERIC: return {SQL_C_CHAR, size + 4, true};
    case SQL_CHAR:
    case SQL_VARCHAR:
    case SQL_WCHAR:
    case SQL_WVARCHAR:
      if (size <= 1024) return {SQL_C_CHAR, size + 1};
      break;
    default: break;
  }
  const bool bytes = type == SQL_LONGVARBINARY || type == SQL_VARBINARY || type == SQL_BINARY;
  return {static_cast<SQLSMALLINT>(bytes ? SQL_C_BINARY : SQL_C_CHAR), 0};
}

bool Result::describe() {
  SQLSMALLINT count = 0;
  if (!SQL_SUCCEEDED(SQLNumResultCols(statement_, &count))) return false;
  std::size_t rowSize = 1;
  bool anyLong = false;
  for (SQLUSMALLINT n = 1; n <= count; ++n) {
    SQLCHAR name[256];
    SQLSMALLINT length, type, digits, nullable;
    SQLULEN size = 0;
    if (!SQL_SUCCEEDED(SQLDescribeCol(statement_, n, name, sizeof name, &length, &type, &size, &digits, &nullable)))
      return false;
    columns_.push_back(shape(type, size));
    anyLong = anyLong || columns_.back().size == 0;
    rowSize += columns_.back().size + sizeof(SQLLEN);
  }
  values_.resize(columns_.size());
  const std::size_t together = anyLong ? 1 : std::clamp<std::size_t>(resultBytes / rowSize, 1, 1000);
  SQLSetStmtAttr(statement_, SQL_ATTR_ROW_ARRAY_SIZE, reinterpret_cast<void*>(together), 0);
  SQLSetStmtAttr(statement_, SQL_ATTR_ROWS_FETCHED_PTR, &fetched_, 0);
  for (std::size_t n = 0; n < columns_.size(); ++n) {
    Column& c = columns_[n];
    if (c.size == 0) continue;
    c.data.resize(c.size * together);
    c.lengths.resize(together);
    if (!SQL_SUCCEEDED(SQLBindCol(statement_, static_cast<SQLUSMALLINT>(n + 1), c.type, c.data.data(),
                                  static_cast<SQLLEN>(c.size), c.lengths.data())))
      return false;
  }
  return true;
}

SQLRETURN Result::read(const RowReader& row) {
  for (;;) {
    const SQLRETURN rc = SQLFetch(statement_);
    if (rc == SQL_NO_DATA) return 0;
    if (!SQL_SUCCEEDED(rc)) return rc;
    for (std::size_t r = 0; r < fetched_; ++r) {
      for (std::size_t n = 0; n < columns_.size(); ++n) {
        if (columns_[n].size)
          take(columns_[n], r, values_[n]);
        else if (!takeLong(n, values_[n]))
          return SQL_ERROR;
      }
      row(values_);
    }
  }
}

void Result::take(const Column& c, std::size_t row, Value& v) {
  const SQLLEN length = c.lengths[row];
  const char* at = c.data.data() + row * c.size;
  v.null = length == SQL_NULL_DATA;
  if (c.type == SQL_C_SBIGINT) {
    if (v.null)
      v.i = 0;
    else
      std::memcpy(&v.i, at, sizeof v.i);
    v.d = static_cast<double>(v.i);
  } else if (c.type == SQL_C_DOUBLE) {
    if (v.null)
      v.d = 0;
    else
      std::memcpy(&v.d, at, sizeof v.d);
    v.i = static_cast<std::int64_t>(v.d);
  } else if (c.type == SQL_C_TYPE_TIMESTAMP) {
    v.t = 0;
    if (v.null) return;  // the zero date reads as NULL
    SQL_TIMESTAMP_STRUCT s;
    std::memcpy(&s, at, sizeof s);
    const auto i16 = [](auto x) { return static_cast<std::int16_t>(x); };
    if (s.month)
      v.t = Date_RecordToSeconds({s.year, i16(s.month), i16(s.day), i16(s.hour), i16(s.minute), i16(s.second)});
  } else {
    v.s.assign(at, v.null ? 0 : std::min(static_cast<std::size_t>(length), c.size - 1));
    v.i = v.s.empty() ? 0 : static_cast<unsigned char>(v.s[0]);
    if (!std::isdigit(static_cast<unsigned char>(v.i)) && v.i != '-') return;
    v.d = std::strtod(v.s.c_str(), nullptr);  // decimals and sums, which the server gives as text
    if (v.s.size() > 1 || c.decimal) v.i = std::strtoll(v.s.c_str(), nullptr, 10);
  }
}

bool Result::takeLong(std::size_t column, Value& v) {
  v.s.clear();
  if (piece_.empty()) piece_.resize(1 << 16);
  for (;;) {
    SQLLEN left = 0;
    const SQLSMALLINT type = columns_[column].type;
    const SQLRETURN rc = SQLGetData(statement_, static_cast<SQLUSMALLINT>(column + 1), type, piece_.data(),
                                    static_cast<SQLLEN>(piece_.size()), &left);
    if (rc == SQL_NO_DATA) return true;
    if (!SQL_SUCCEEDED(rc)) return false;
    v.null = left == SQL_NULL_DATA;
    if (v.null) return true;
    const std::size_t room = piece_.size() - (type == SQL_C_CHAR ? 1 : 0);
    v.s.append(piece_.data(), left == SQL_NO_TOTAL ? room : std::min(static_cast<std::size_t>(left), room));
    if (rc == SQL_SUCCESS) return true;
    if (left != SQL_NO_TOTAL) piece_.resize(static_cast<std::size_t>(left) + 1);  // the rest in one piece
  }
}
}  // namespace sql_detail
