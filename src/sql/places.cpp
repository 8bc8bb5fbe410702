// Places for new rows: the server locks only rows that exist.
#include <algorithm>

#include "sql/connection.h"
#include "sql/lock_holder.h"
#include "sql/names.h"
#include "sql/odbc.h"

namespace {
// The name of a place's lock. The server may have several districts, and takes only short names.
constexpr const char* placeName = "MD5(CONCAT(DATABASE(),' ',?))";
}  // namespace

Rc Connection::holdPlace(SqlErrorList& e, std::string_view table, std::string_view which) {
  if (const Rc rc = prepareToLock(e); !SqlSucceeded(rc)) return rc;
  std::vector<Value> names{Arg(table), Arg(std::string(table).append(which))};
  if (std::ranges::count(places_, names[1].s, &Value::s)) return 0;
  std::string take = Fmt("GET_LOCK(%s,%d)", placeName, lockWait);
  if (which.empty()) {  // with notes that tell others who has the whole table, or at least which computer
    take = Fmt("IF(%s=1,1+0*COALESCE(GET_LOCK(%s,0)+GET_LOCK(%s,0),0),0)", take.c_str(), placeName, placeName);
    for (const std::string& user : {Locks_User(), std::string()}) names.push_back(Arg(HolderNote_Text(table, 0, user)));
  }
  const std::string text = Fmt("SELECT IF(COALESCE(IS_USED_LOCK(%s),CONNECTION_ID())=CONNECTION_ID() OR %d,%s,0)",
                               placeName, which.empty(), take.c_str());
  bool held = false;
  const Rc rc = rows(e, text, names, [&](std::span<const Value> row) { held = row[0].i == 1; });
  if (!SqlSucceeded(rc)) return rc;
  if (!held) {
    e = {text, "Another user holds these rows.", "HY000", "1205"};
    return -1;
  }
  places_.insert(places_.end(), names.begin() + 1, names.end());
  return 0;
}

void Connection::transactionEnded() {
  inTransaction = false;
  lockedRows_.clear();
  if (places_.empty()) return;
  std::string text;
  for (std::size_t n = 0; n < places_.size(); ++n) text += Fmt("%s RELEASE_LOCK(%s)", n ? "," : "DO", placeName);
  sql_detail::Parameters names(places_.size());
  names.add(places_);
  places_.clear();
  SqlErrorList ignored;  // the locks end with the connection, too
  send(ignored, text, names, nullptr, nullptr);
}

void Connection::noteLockedRows(std::string_view table, const std::string& which, std::int64_t rows) {
  lockedRows_[SqlName(table)][which] = rows;
}

std::optional<std::int64_t> Connection::lockedRows(std::string_view table, const std::string& which) const {
  const auto found = lockedRows_.find(SqlName(table));
  if (found == lockedRows_.end() || !found->second.contains(which)) return {};
  return found->second.at(which);
}
