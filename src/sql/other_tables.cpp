#include "sql/other_tables.h"

#include "sql/table.h"

OtherTables::OtherTables(int year, std::int32_t building, Connection& connection) {
  for (TableName* name : AllTableNames()) {
    names_.push_back(name->text());
    name->set(name->made(year, building));
  }
  for (const TableCore* table : AllTables()) connections_.push_back(std::exchange(table->connection_, &connection));
}

OtherTables::~OtherTables() {
  for (std::size_t n = 0; n < names_.size(); ++n) AllTableNames()[n]->set(names_[n]);
  for (std::size_t n = 0; n < connections_.size(); ++n) AllTables()[n]->connection_ = connections_[n];
}
