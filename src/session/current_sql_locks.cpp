#include "session/current_sql_locks.h"

#include "platform/dialogs.h"
#include "platform/lists.h"
#include "reports/table_report.h"
#include "sql/tables/Sql_LockStatus.h"

namespace {
using Lock = LockStatusRow;
constexpr ItemId caption = 2501, lockList = 2601, printButton = 1061;
constexpr const char* none = "No SQL tables are currently locked.";

std::string dateText(const Lock& lock) {
  const DateTimeFields t = Date_SecondsToRecord(lock.DateTime);
  return Fmt("%d/%d/%04d", t.month, t.day, t.year);
}
std::string timeText(const Lock& lock) {
  const DateTimeFields t = Date_SecondsToRecord(lock.DateTime);
  return Fmt("%d:%02d.%02d", t.hour, t.minute, t.second);
}
const std::vector<ListColumn<Lock>> columns = {
    {"Application", 17, Align::Left, [](const Lock& l) { return l.Application.str(); }},
    {"User", 17, Align::Left, [](const Lock& l) { return l.QelUser.str(); }},
    {"IP Address", 14, Align::Left, [](const Lock& l) { return l.IpAddress.str(); }},
    {"Date", 11, Align::Left, dateText},
    {"Time", 9, Align::Left, timeText},
    {"Table Name", 0, Align::Left, [](const Lock& l) { return l.TableName.str(); }}};

void print(const std::vector<Lock>& locks) {
  TableReport<Lock> report(columns, {.name = "Current SQL Locks", .none = none});
  report.add(locks);
  report.print();
}
}  // namespace

void CurrentSqlLocksCommand() {
  DlgScope window(246);
  Win_SetTitle(window, "Current SQL Locks");
  RowList<Lock> list(lockList, columns);
  const auto refresh = [&]() -> ItemId {
    SqlErrorList ignored;
    std::vector<Lock> locks;
    const bool read = SqlSucceededOrNoData(SqlFetchAll_LockStatus(ignored, locks));
    DlgItem_SetText(caption, !read           ? "The locks could not be read."
                             : locks.empty() ? none
                                             : "List of all current SQL locks:");
    list.Show(std::move(locks));
    return 0;
  };
  refresh();
  Win_Show(window);
  for (;;) {
    const ItemId hit = Dlg_Modal(refresh, 2000);
    if (hit == OK) return;
    if (hit == printButton) print(list.Rows());
  }
}
