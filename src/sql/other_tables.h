#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "sql/connection.h"

// Until the end of the scope all table modules work on the tables of another year and building, such as last year's
// over a second connection:
//   const OtherTables lastYear(CurrentSchoolYear - 1, building, SqlSecondConnection);
class OtherTables {
 public:
  OtherTables(int year, std::int32_t building, Connection& = SqlDefaultConnection);
  ~OtherTables();
  OtherTables(const OtherTables&) = delete;
  OtherTables& operator=(const OtherTables&) = delete;

 private:
  struct State {
    Connection* connection;
    std::optional<std::vector<std::int16_t>> absentColumns;
  };
  std::vector<std::string> names_;  // the former ones, in the order of AllTableNames
  std::vector<State> tables_;       // in the order of AllTables
};
