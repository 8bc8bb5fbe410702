#pragma once
// Describes each table once: its columns and where a record keeps them. Creating, reading and writing follow from it.
#include <algorithm>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "sql/connection.h"
#include "sql/names.h"

struct ColumnInfo {
  std::int16_t id;  // 0: only CREATE names the column (no member)
  const char* name;
  Sql type;
  std::uint16_t width;  // VarChar: length as created. Decimal, and Float where it has them: digits * 100 + decimals
  const char* extra;    // "NOT NULL AUTO_INCREMENT", a COLLATE clause, ...
  bool addedLater;      // older databases lack it
};

template <class R>
struct Column {
  std::int16_t id;
  const char* name;
  Sql type;
  std::uint16_t width;
  void (*out)(const R&, Value&);  // record member -> parameter
  void (*in)(R&, const Value&);   // column -> member; NULL gives 0 or ""
  const char* extra = "";
  bool addedLater = false;
};

namespace sql_detail {
template <class M>
void fromValue(M& m, const Value& v) {  // keeps the low bytes and cuts text, as other programs on these tables do
  if constexpr (std::is_floating_point_v<M>)
    m = static_cast<M>(v.null ? 0 : v.d);
  else if constexpr (std::is_arithmetic_v<M> || std::is_enum_v<M>)
    m = static_cast<M>(v.null ? 0 : v.i);
  else
    m = v.null ? std::string_view{} : std::string_view{v.s};
}
template <class M>
void toValue(const M& m, Value& v) {
  if constexpr (std::is_floating_point_v<M>)
    v.d = m;
  else if constexpr (std::is_same_v<M, char>)
    v.i = static_cast<unsigned char>(m);
  else if constexpr (std::is_arithmetic_v<M> || std::is_enum_v<M>)
    v.i = static_cast<std::int64_t>(m);
  else
    v.s = std::string_view(m);
}
}  // namespace sql_detail

// A number, text or character. col<&Row::line, Row>(1, "LineNumber", Sql::SmallInt)
template <auto P, class R>
constexpr Column<R> col(std::int16_t id, const char* name, Sql type, std::uint16_t width = 0, const char* extra = "") {
  return {id,
          name,
          type,
          width,
          [](const R& r, Value& v) { sql_detail::toValue(r.*P, v); },
          [](R& r, const Value& v) { sql_detail::fromValue(r.*P, v); },
          extra};
}
// An exact amount, kept as a whole number of 1/10^decimals (cents). `digits`: the column's, decimals included.
std::int64_t Scaled_FromText(std::string_view, int decimals);
std::string Scaled_Text(std::int64_t, int decimals);
template <auto P, int decimals, class R>
constexpr Column<R> centsCol(std::int16_t id, const char* name, int digits, const char* extra = "") {
  return {id,
          name,
          Sql::Decimal,
          static_cast<std::uint16_t>(digits * 100 + decimals),
          [](const R& r, Value& v) { v.s = Scaled_Text(r.*P, decimals); },
          [](R& r, const Value& v) {
            r.*P = static_cast<std::remove_reference_t<decltype(r.*P)>>(Scaled_FromText(v.s, decimals));
          },
          extra};
}
// Member k of an array member. item<&Row::code, 3, Row>(13, "Per04Attend", Sql::SmallInt)
template <auto P, std::size_t k, class R>
constexpr Column<R> item(std::int16_t id, const char* name, Sql type, std::uint16_t width = 0, const char* extra = "") {
  return {id,
          name,
          type,
          width,
          [](const R& r, Value& v) { sql_detail::toValue((r.*P)[k], v); },
          [](R& r, const Value& v) { sql_detail::fromValue((r.*P)[k], v); },
          extra};
}
// A column that records do not hold: only CREATE names it.
template <class R>
constexpr Column<R> unread(const char* name, Sql type, std::uint16_t width = 0, const char* extra = "") {
  return {0, name, type, width, nullptr, nullptr, extra};
}

struct Cond {  // text: only column names, operators and "?"
  std::string text;
  std::vector<Value> args;
};
Cond operator&&(Cond, const Cond&);
Cond operator||(Cond, const Cond&);

struct Pick {
  Cond where{};
  const char* order = "";
  std::int16_t lock = 0;             // 1: FOR UPDATE, inside a transaction
  std::vector<std::int16_t> only{};  // these columns; others keep the record's initial values
};

// A complete result; rows count from 1.
struct SqlFetchCursor {
  std::shared_ptr<void> rows;
};

// Everything about a table that does not depend on its record's type.
class TableCore {
 public:
  TableCore(TableName& name, std::vector<ColumnInfo> columns, std::vector<std::int16_t> key, const char* index);
  TableCore(const TableCore&) = default;
  virtual ~TableCore() = default;

  TableName& tableName() const { return *name_; }

  const std::string& name() const { return name_->text(); }
  Connection& connection() const { return *connection_; }
  std::span<const ColumnInfo> columns() const { return columns_; }
  std::int16_t id(std::string_view column) const;

  Cond eq(std::int16_t id, Value v) const { return compare(id, "=", std::move(v)); }
  Cond ne(std::int16_t id, Value v) const { return compare(id, "<>", std::move(v)); }
  Cond ge(std::int16_t id, Value v) const { return compare(id, ">=", std::move(v)); }
  Cond le(std::int16_t id, Value v) const { return compare(id, "<=", std::move(v)); }
  Cond like(std::int16_t id, Value v) const { return compare(id, " LIKE ", std::move(v)); }
  Cond isAny(std::int16_t id, std::span<const std::int64_t>) const;  // no numbers: never true

  Rc create(SqlErrorList&) const;  // if it does not exist yet
  // Adds the columns that came later. If they can't be added, statements leave them out from now on.
  Rc addColumns(SqlErrorList&) const;
  bool findColumns() const;  // false: some are missing, and statements will leave them out
  bool findColumns(std::span<const std::int16_t> ids) const;  // the same for any columns
  Rc count(SqlErrorList&, const Cond&, std::int32_t&) const;
  Rc remove(SqlErrorList&, const Cond&, std::int64_t* rows = nullptr) const;

  std::string checksum() const;  // an SQL expression over all rows

  // Rows as plain values, one per column that records hold: for code that treats all tables alike.
  using Values = std::vector<Value>;
  Rc insertValues(SqlErrorList&, std::span<const Values>) const;
  Rc readValues(SqlErrorList&, const Pick&, std::vector<Values>&) const;
  virtual Values kept(const Values&) const = 0;  // what is left of a row after a pass through the table's record

 protected:
  using FillRow = std::function<void(std::size_t row, std::span<Value>)>;  // one value per column of present()
  // These columns, or all that records hold, minus those that the stored table lacks.
  std::vector<std::int16_t> present(std::span<const std::int16_t> only = {}) const;
  bool lacksOneOf(std::span<const std::int16_t> ids) const;
  Cond compare(std::int16_t id, const char* op, Value) const;
  const ColumnInfo& info(std::int16_t id) const;
  Cond keyIn(std::span<const Value> row) const;
  Rc select(SqlErrorList&, const Pick&, std::span<const std::int16_t> ids, const RowReader&) const;
  Rc addRows(SqlErrorList&, std::size_t rows, const FillRow&,
             bool over = false) const;  // after a failure some rows may stay
  Rc insertRows(SqlErrorList&, std::size_t rows, const FillRow&, bool over = false) const;
  Rc updateEach(SqlErrorList&, std::size_t rows, const FillRow&) const;  // by their keys
  Rc updateRows(SqlErrorList&, const Cond&, std::span<const std::int16_t> ids, std::span<const Value>,
                std::int64_t* changed) const;

  friend class OtherTables;
  mutable Connection* connection_ = &SqlDefaultConnection;
  TableName* name_;
  std::vector<ColumnInfo> columns_;
  std::vector<std::int16_t> key_;
  const char* index_;  // added to CREATE: "KEY (`StuRefNum`)"
  // Columns that the stored table lacks. nullopt: the next statement finds out.
  mutable std::optional<std::vector<std::int16_t>> absent_{std::in_place};
};

// Writes all changes or none. A single change gets a transaction too: without one, a lost connection would leave open
// whether it was stored.
Rc SqlWriteWhole(SqlErrorList&, Connection&, std::size_t changes, const std::function<Rc()>& write);

// Every table that the program describes.
std::span<const TableCore* const> AllTables();
const TableCore* TableOf(const TableName&);  // null: it is a view

template <class R>
class Table : public TableCore {
 public:
  Table(TableName& name, std::span<const Column<R>> columns, std::initializer_list<std::int16_t> key,
        const char* index = "")
      : TableCore(name, Infos(columns), key, index), rows_(columns.begin(), columns.end()) {}

  // Finding no rows is a success. `row` must not use the connection.
  Rc each(SqlErrorList& e, const Pick& pick, const std::function<void(const R&)>& row) const {
    const auto ids = present(pick.only);
    const auto in = readers(ids);
    return select(e, pick, ids, [&](std::span<const Value> values) {
      R r{};
      for (std::size_t k = 0; k < in.size(); ++k) in[k](r, values[k]);
      row(r);
    });
  }
  Rc all(SqlErrorList& e, const Pick& pick, std::vector<R>& rows) const {
    rows.clear();
    return each(e, pick, [&](const R& r) { rows.push_back(r); });
  }
  Rc one(SqlErrorList& e, const Pick& pick, R& found) const {  // the first row; none: SqlNoData, `found` untouched
    bool any = false;
    const Rc rc = each(e, pick, [&](const R& r) {
      if (!std::exchange(any, true)) found = r;
    });
    return SqlSucceeded(rc) && !any ? SqlNoData : rc;
  }
  Rc insert(SqlErrorList& e, std::span<const R> rows) const {  // all of them or none
    return insertRows(e, rows.size(), filler(rows));
  }
  Rc insert(SqlErrorList& e, const R& row) const { return insert(e, std::span<const R>(&row, 1)); }
  Rc update(SqlErrorList& e, const R& r, const Cond& where, std::span<const std::int16_t> only = {},
            std::int64_t* changed = nullptr) const {  // not counting rows that were the same already
    const auto ids = present(only);
    std::vector<Value> values(ids.size());
    const auto out = writers(ids);
    for (std::size_t k = 0; k < out.size(); ++k) out[k](r, values[k]);
    return updateRows(e, where, ids, values, changed);
  }
  // Updates every row by its key, in one prepared statement. Rows that the table lacks are not added.
  Rc update(SqlErrorList& e, std::span<const R> rows) const { return updateEach(e, rows.size(), filler(rows)); }
  // Saves all or none: updates rows with known keys, adds the others. The table must have been created with its key.
  Rc save(SqlErrorList& e, std::span<const R> rows) const { return insertRows(e, rows.size(), filler(rows), true); }
  // Updates the row with the same key (`only` some columns, if given), or adds a new one.
  Rc save(SqlErrorList& e, const R& r, std::span<const std::int16_t> only = {}) const {
    const Cond key = keyOf(r);
    return SqlWriteWhole(e, *connection_, 1, [&] {
      std::int64_t changed = 0;
      std::int32_t same = 0;
      Rc rc = update(e, r, key, only, &changed);
      if (SqlSucceeded(rc) && changed == 0) rc = count(e, key, same);
      return SqlSucceeded(rc) && changed == 0 && same == 0 ? insert(e, r) : rc;
    });
  }
  Rc replace(SqlErrorList& e, const Cond& old, std::span<const R> rows) const {  // all or nothing
    AllOrNothing writing(*connection_);
    Rc rc = remove(e, old);
    if (SqlSucceeded(rc)) rc = addRows(e, rows.size(), filler(rows));
    return SqlSucceeded(rc) ? writing.commit(e) : rc;
  }
  // The same for a few rows, mostly unchanged ones: if none is added or removed, it writes only those that differ.
  Rc change(SqlErrorList& e, const Cond& old, std::vector<R> rows) const {
    std::vector<R> stored;
    if (const Rc rc = all(e, {.where = old}, stored); !SqlSucceeded(rc)) return rc;
    const auto key = [&](const R& r) { return keyOf(r).args; };
    if (!std::ranges::equal(rows, stored, {}, key, key)) return replace(e, old, rows);
    std::erase_if(rows, [&](const R& r) { return std::ranges::count(stored, r) > 0; });
    return update(e, rows);
  }
  Cond keyOf(const R& r) const {
    Cond key;
    for (const auto id : key_) {
      Value v;
      writers(std::span(&id, 1))[0](r, v);
      key = std::move(key) && eq(id, v);
    }
    return key;
  }

  // Returns `latest` with what `join` makes of each column's three values.
  template <class Join>
  R joined(const R& latest, const R& stored, const R& now, const Join& join) const {
    R r = latest;
    for (const Column<R>& column : rows_) {
      if (column.id == 0) continue;
      Value theirs, former, mine;
      column.out(latest, theirs);
      column.out(stored, former);
      column.out(now, mine);
      column.in(r, join(theirs, former, mine));
    }
    return r;
  }

  Values kept(const Values& row) const override {
    R r{};
    Values out(row.size());
    const auto ids = present();
    const auto in = readers(ids);
    const auto back = writers(ids);
    for (std::size_t k = 0; k < row.size(); ++k) in[k](r, row[k]);
    for (std::size_t k = 0; k < row.size(); ++k) back[k](r, out[k]);
    return out;
  }

  Table on(Connection& other) const {  // the same table over another connection
    Table t = *this;
    t.connection_ = &other;
    return t;
  }

  // For callers that step through a result row by row. Every row is read (and locked) here.
  bool open(SqlFetchCursor& cursor, SqlErrorList& e, std::int32_t& rows, const Pick& pick) const {
    auto read = std::make_shared<std::vector<R>>();
    rows = 0;
    if (!SqlSucceeded(all(e, pick, *read))) return false;
    rows = static_cast<std::int32_t>(read->size());
    cursor.rows = std::move(read);
    return true;
  }
  bool fetch(SqlFetchCursor& cursor, SqlErrorList&, std::int32_t n, R& r) const {  // past the end: r stays as it is
    const auto* rows = static_cast<const std::vector<R>*>(cursor.rows.get());
    if (!rows || n < 1) return false;
    if (n <= static_cast<std::int32_t>(rows->size())) r = (*rows)[n - 1];
    return true;
  }

 private:
  static std::vector<ColumnInfo> Infos(std::span<const Column<R>> columns) {
    std::vector<ColumnInfo> infos;
    for (const auto& c : columns) infos.push_back({c.id, c.name, c.type, c.width, c.extra, c.addedLater});
    return infos;
  }
  FillRow filler(std::span<const R> rows) const {
    return [rows, out = writers(present())](std::size_t row, std::span<Value> values) {
      for (std::size_t k = 0; k < out.size(); ++k) out[k](rows[row], values[k]);
    };
  }
  const Column<R>& column(std::int16_t id) const {
    return rows_[static_cast<std::size_t>(&info(id) - columns_.data())];
  }
  auto readers(std::span<const std::int16_t> ids) const {
    std::vector<void (*)(R&, const Value&)> in;
    for (const auto id : ids) in.push_back(column(id).in);
    return in;
  }
  auto writers(std::span<const std::int16_t> ids) const {
    std::vector<void (*)(const R&, Value&)> out;
    for (const auto id : ids) out.push_back(column(id).out);
    return out;
  }
  std::vector<Column<R>> rows_;
};
