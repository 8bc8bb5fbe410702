#pragma once
// For editors of what only one may change: its rows, or the choice to wait for whoever has them.
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

#include "sql/locks.h"

struct RowsToEdit {
  RowsToEdit(const TableName&, std::string_view what);  // "Reasons"
  RowsToEdit(RowLock rows, std::string_view named, const TableName& first)
      : lock(std::move(rows)), what(named), table(first) {}
  RowLock lock;
  std::string what;
  const TableName& table;  // whose holder is named to others
};
// False: a transaction that began here has ended, and the user knows that nothing can be changed. GiveUp: when
// others have the rows, he is not told, and does not wait.
enum class WhenHeld { Ask, GiveUp };
bool LockForEditing(std::initializer_list<RowsToEdit>, WhenHeld = WhenHeld::Ask);
