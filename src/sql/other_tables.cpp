#include "sql/other_tables.h"

#include "sql/table.h"

OtherTables::OtherTables(int year, std::int32_t building, Connection& connection) {
  for (TableName* name : AllTableNames()) {
    names_.push_back(name->text());
    name->set(name->made(year, building));
  }
  for (const TableCore* table : AllTables())
    tables_.push_back({std::exchange(table->connection_, &connection), std::exchange(table->absent_, std::nullopt)});
}

OtherTables::~OtherTables() {
  for (std::size_t n = 0; n < names_.size(); ++n) AllTableNames()[n]->set(names_[n]);
  for (std::size_t n = 0; n < tables_.size(); ++n) {
    AllTables()[n]->connection_ = tables_[n].connection;
    AllTables()[n]->absent_ = std::move(tables_[n].absentColumns);
  }
}
