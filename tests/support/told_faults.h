#pragma once
#include "support/database.h"
#include "support/ui_script.h"

// True: a setting, or a look at a table's columns or the connection. If it fails, the work goes on silently.
inline bool SqlFault_IsDispensable(std::string_view text) {
  return text.starts_with("SET ") || text.starts_with("ROLLBACK") || text.starts_with("SELECT @@") ||
         text.ends_with(" LIMIT 0");
}

// Like SqlFault_EachStatement, and expects one message to the user per failure.
inline void SqlFault_EachStatementTold(UiScript& ui, const std::function<bool()>& operation,
                                       const std::function<void(int n)>& check) {
  const auto told = [&] {
    sqlFault = [&, fault = sqlFault](std::string_view text) {
      if (SqlFault_IsDispensable(text) || !fault(text)) return false;
      ui.answer("");
      return true;
    };
    return operation();
  };
  SqlFault_EachStatement(told, check);
}
