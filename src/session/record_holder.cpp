#include "session/record_holder.h"

#include <array>
#include <utility>
#include <vector>

#include "platform/alerts.h"
#include "session/session.h"
#include "session/users.h"
#include "sql/connection.h"
#include "sql/queries.h"

namespace {
// Notes are named locks. The server tells whether a name is locked, not which names are. So a note's name contains the
// user's, and each user is tried.
std::vector<std::string> knownUsers() {
  std::vector<std::string> names{"", std::string(AdministratorName)};
  for (const UserPrivilegeRecord& user : UserBuffer)
    if (user.InUseMark == 'U') names.push_back(user.UserName.str());
  return names;
}

std::string holderOfLock(const TableName& table) {
  SqlErrorList ignored;
  std::optional<TableLockHolder> holder;
  SqlFindHolder_LockTables(ignored, table, holder);
  if (!holder) return "";
  return holder->user.empty() ? holder->computer : holder->user;
}

std::string computerOf(std::int64_t connection) {
  SqlErrorList ignored;
  std::string computer;
  SqlDefaultConnection.rows(ignored, "SELECT HOST FROM information_schema.PROCESSLIST WHERE ID=?",
                            std::array{Arg(connection)}, [&](std::span<const Value> row) { computer = row[0].s; });
  return computer.substr(0, computer.rfind(':'));
}
}  // namespace

std::string OwnNote(const TableName& table, std::int64_t key) {
  const bool isKnown = AdministratorLoggedIn || FindUser(LoginUserName);
  return HolderNote_Text(table, key, isKnown ? LoginUserName : "");
}

void Alert_ReadOnlyRecord(Right right, const TableName& table, std::int64_t key) {
  if (!MayChange(right)) return Alert_ReadOnlyRights();
  WarningBox("This record is in use. " + HeldText({table, key, "it"}) +
             ".\n\nYour change has not been made. Try again later.");
}

std::string HolderOf(const TableName& table, std::int64_t key) {
  const bool isSetting = &table == &names::Lock_Schedule;  // it says which schedules may be changed
  if (!isSetting && std::string_view(table.base()).starts_with("Lock_")) return holderOfLock(table);
  const std::vector<std::string> users = knownUsers();
  std::string text = "SELECT ";
  std::vector<Value> names;
  for (const std::string& user : users) {
    if (!names.empty()) text += ",";
    const Value note = Arg(HolderNote_Text(table, key, user));
    names.push_back(note);
    if (key == AllRecords) names.push_back(note);  // the lock of a whole table leaves one, too
    const std::string byName = Fmt("NULLIF(IS_USED_LOCK(%s),CONNECTION_ID())", NamedLock::Name);
    const std::string byPlace = Fmt("NULLIF(IS_USED_LOCK(MD5(%s)),CONNECTION_ID())", NamedLock::Name);
    text += key == AllRecords ? "COALESCE(" + byName + "," + byPlace + ")" : byName;
  }
  SqlErrorList ignored;
  std::string holder;
  std::int64_t nameless = 0;
  SqlDefaultConnection.rows(ignored, text, names, [&](std::span<const Value> row) {
    nameless = row[0].null ? 0 : row[0].i;
    for (std::size_t n = 1; n < row.size(); ++n)
      if (!row[n].null) holder = users[n];
  });
  return holder.empty() && nameless ? computerOf(nameless) : holder;
}

std::string HolderOfName(std::string_view lock) {
  SqlErrorList ignored;
  std::int64_t connection = 0;
  SqlGetOneLong(ignored, Fmt("SELECT COALESCE(IS_USED_LOCK(%s),0)", NamedLock::Name), connection,
                std::array{Arg(lock)});
  const std::string computer = connection ? computerOf(connection) : "";
  return computer.empty() ? "Another user" : computer;
}
