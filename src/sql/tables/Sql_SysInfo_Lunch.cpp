#include "sql/tables/Sql_SysInfo.h"
#include "sql/tables/named_columns.h"

namespace {
struct CountRow {
  std::int16_t LineNumber = 0;
  FixedText<10> CountName;
};
constexpr auto countColumns = Numbered<CountRow>({COLUMN(LineNumber), COLUMN(CountName)});
const Table<CountRow> Counts{names::SysInfo_LunchCounts, countColumns, {1}};

struct NoticeRow {
  LunchNoticeMessage Message;
};
constexpr auto noticeColumns = Numbered<NoticeRow>({COLUMN_AS("LunchNoticeMessage", Message)});
const Table<NoticeRow> Notice{names::SysInfo_LunchNoticeMsg, noticeColumns, {}};
}  // namespace

Rc SqlLoadAll_SysInfo_LunchCounts(SqlErrorList& e, LunchCounts& counts) {
  LunchCounts stored;
  const Rc rc = Counts.each(e, {}, [&](const CountRow& row) {
    if (row.LineNumber < 1 || row.LineNumber > 4) return;
    stored.LunchCountNames[static_cast<std::size_t>(row.LineNumber - 1)] = row.CountName;
    ++stored.LunchCountNumber;
  });
  if (SqlSucceeded(rc)) counts = stored;
  return rc;
}

Rc SqlWriteAll_SysInfo_LunchCounts(SqlErrorList& e, const LunchCounts& counts) {
  std::vector<CountRow> rows;
  for (std::int16_t n = 1; const auto& name : counts.LunchCountNames)
    if (n <= counts.LunchCountNumber) rows.push_back({n++, name});
  return Counts.replace(e, {}, rows);
}

Rc SqlFetchAll_SysInfo_LunchNoticeMsg(SqlErrorList& e, LunchNoticeMessage& message, bool lock, Connection& connection) {
  NoticeRow row;
  const Rc rc = Notice.on(connection).one(e, {.lock = lock}, row);
  if (SqlSucceededOrNoData(rc)) message = row.Message;
  return SqlIsNoData(rc) ? Rc{0} : rc;
}

Rc SqlUpdate_SysInfo_LunchNoticeMsg(SqlErrorList& e, const LunchNoticeMessage& message, Connection& connection) {
  return Notice.on(connection).replace(e, {}, std::array{NoticeRow{message}});
}
