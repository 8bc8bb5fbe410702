#pragma once
// For editors of a whole subject: its rows, or the choice to wait for whoever has them.
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

#include "sql/locks.h"

struct RowsToEdit {
  RowsToEdit(const TableName&, std::string_view what);  // "Reasons"
  RowsToEdit(RowLock rows, std::string_view named) : lock(std::move(rows)), what(named) {}
  RowLock lock;
  std::string what;
};
// False: no transaction is open, and the user knows that nothing can be changed.
bool LockForEditing(std::initializer_list<RowsToEdit>);
