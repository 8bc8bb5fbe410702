#include "sql/lock_for_editing.h"

#include "platform/alerts.h"
#include "sql/lock_holder.h"

RowsToEdit::RowsToEdit(const TableName& table, std::string_view named)
    : lock([&table](SqlErrorList& e) { return SqlLockAllRows(e, table); }), what(named), table(table) {}

namespace {
bool agreesToWaitFor(const std::string& what, const TableName& table) {
  const std::string holder = sqlHolderOf ? sqlHolderOf(table, AllRecords) : "";
  const std::string question = (holder.empty() ? "Someone else" : holder) + " is editing " + what +
                               ". You will not be able to make changes.\n\nWait until they have finished?";
  return Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
}
std::string waitingFor(const std::string& what) { return "Waiting until nobody else is editing " + what + "."; }
}  // namespace

bool LockForEditing(std::initializer_list<RowsToEdit> all, WhenHeld whenHeld) {
  std::string refused;
  const TableName* table = nullptr;
  const RowLock lock = [&](SqlErrorList& e) {
    Rc rc = 0;
    for (const RowsToEdit& rows : all) {
      if (!SqlSucceeded(rc)) break;
      refused = rows.what;
      table = &rows.table;
      rc = rows.lock(e);
    }
    return rc;
  };
  SqlErrorList e;
  std::optional<NoLockWait> atOnce;
  if (whenHeld == WhenHeld::GiveUp) atOnce.emplace();
  const Rc rc = SqlLockRows(e, lock);
  if (SqlSucceeded(rc)) return true;
  if (SqlStateToErrorCode(e) != SqlCode::Held) {
    SqlErrorList ignored;
    SqlRollback(ignored);
    DisplaySqlError("", e);
    return false;
  }
  if (whenHeld == WhenHeld::GiveUp) return false;
  return agreesToWaitFor(refused, *table) &&
         SqlWaitForRows(lock, waitingFor(refused), "Unable to lock " + refused + ".");
}
