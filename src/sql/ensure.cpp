#include "sql/ensure.h"

#include <array>

#include "platform/dates.h"
#include "sql/names.h"

Rc SqlFindTable(SqlErrorList& e, std::string_view name, bool& exists, Connection& connection) {
  exists = false;
  return connection.rows(e, "SELECT 1 FROM information_schema.tables WHERE table_schema=DATABASE() AND table_name=?",
                         std::array{Arg(name)}, [&](auto) { exists = true; });
}

bool TableExists(std::string_view name, Connection& connection) {
  SqlErrorList ignored;
  bool exists = false;
  return SqlSucceeded(SqlFindTable(ignored, name, exists, connection)) && exists;
}

bool TableHasRows(std::string_view name, bool& hasRows, Connection& connection) {
  SqlErrorList ignored;
  hasRows = false;
  return SqlSucceeded(
      connection.rows(ignored, "SELECT 1 FROM " + SqlName(name) + " LIMIT 1", {}, [&](auto) { hasRows = true; }));
}

bool YearTablesExist(int year, Connection& connection) {
  return TableExists(names::Students.made(year, 0), connection);
}

Rc SqlBackupTable(SqlErrorList& e, std::string_view name) {
  const auto nameAt = [&](Seconds1904 moment) {
    const DateTimeFields at = Date_SecondsToRecord(moment);
    return std::string(name) +
           Fmt("_%02d%02d%02d_%02d%02d%02d", at.year % 100, at.month, at.day, at.hour, at.minute, at.second);
  };
  Seconds1904 moment = Date_Now();
  while (TableExists(nameAt(moment))) ++moment;  // two backups within one second
  const std::string copy = nameAt(moment);
  return SqlDefaultConnection.run(e, "CREATE TABLE " + SqlName(copy) + " SELECT * FROM " + SqlName(name));
}

std::string BuildInsertSelectAll(std::string_view source, std::string_view destination) {
  return "INSERT INTO " + SqlName(destination) + " SELECT * FROM " + SqlName(source);
}
