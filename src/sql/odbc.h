#pragma once
// Values on their way to and from the driver. Only the connection includes this.
#include <sql.h>
#include <sqlext.h>

#include <span>
#include <string>
#include <vector>

#include "sql/connection.h"

namespace sql_detail {
// A statement's parameters, for one row or for many that are sent together.
class Parameters {
 public:
  explicit Parameters(std::size_t count) : columns_(count) {}

  bool fits(std::span<const Value> row) const;  // false: send the rows that are here first
  void add(std::span<const Value> row);
  bool bind(SQLHSTMT);  // don't change them until the statement has run
  void clear();
  std::size_t rows() const { return rows_; }
  std::size_t bytes() const;  // about as many as are sent

 private:
  struct Column {
    SQLSMALLINT c = 0, sql = 0;     // the driver's types
    std::string values{};           // one after the other
    std::vector<SQLLEN> lengths{};  // SQL_NULL_DATA: no value
    std::size_t widest = 0;
    void spread(std::size_t rows);
  };
  std::vector<Column> columns_;
  std::size_t rows_ = 0;
};

// Reads a result many rows at a time. Numbers are read as 8 bytes: the driver refuses or cuts narrower ones.
class Result {
 public:
  explicit Result(SQLHSTMT statement) : statement_(statement) {}

  bool describe();
  SQLRETURN read(const RowReader&);  // 0 when every row has been read

 private:
  struct Column {
    SQLSMALLINT type;
    std::size_t size;      // 0: a long text, read in pieces
    bool decimal = false;  // a number that comes as text
    std::vector<char> data{};
    std::vector<SQLLEN> lengths{};
  };
  static Column shape(SQLSMALLINT type, SQLULEN size);
  static void take(const Column&, std::size_t row, Value&);
  bool takeLong(std::size_t column, Value&);

  SQLHSTMT statement_;
  std::vector<Column> columns_;
  std::vector<Value> values_;
  std::vector<char> piece_;
  SQLULEN fetched_ = 0;
};
}  // namespace sql_detail
