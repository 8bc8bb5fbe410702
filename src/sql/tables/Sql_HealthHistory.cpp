#include "sql/tables/Sql_HealthHistory.h"

#include "sql/tables/named_columns.h"

namespace {
constexpr auto historyColumns =
    Numbered<HealthHistoryRec>({COLUMN(AutoSequenceID, Sql::Integer, "NOT NULL AUTO_INCREMENT"), COLUMN(StuRefNum),
                                COLUMN(RecordType), COLUMN(Flag, Sql::Boolean), COLUMN(FieldA), COLUMN(FieldB),
                                COLUMN(Date, Sql::DateTime), COLUMN(Grade), COLUMN(Comment)});
const Table<HealthHistoryRec> History{names::HealthHistory, historyColumns, {1}};

constexpr auto immunizationColumns = Numbered<ImmunizationRec>(
    {unread<ImmunizationRec>("AutoSequenceID", Sql::Integer, 0, "NOT NULL AUTO_INCREMENT PRIMARY KEY"),
     COLUMN(StuRefNum), COLUMN(Vaccine), COLUMN(Dose), COLUMN(Date, Sql::Date), COLUMN(Comment)});
const Table<ImmunizationRec> Immunizations{names::Immunizations, immunizationColumns, {}};

constexpr auto noteColumns = Numbered<HealthNoteRec>(
    {unread<HealthNoteRec>("AutoSequenceID", Sql::Integer, 0, "NOT NULL AUTO_INCREMENT PRIMARY KEY"), COLUMN(StuRefNum),
     COLUMN(Date, Sql::DateTime), COLUMN(Note)});
const Table<HealthNoteRec> Notes{names::HealthNotes, noteColumns, {}};

template <class R>
Rc readKnown(const Table<R>& table, SqlErrorList& e, std::vector<R>& rows) {
  rows.clear();
  std::vector<std::int16_t> ids;
  for (const ColumnInfo& column : table.columns())
    if (column.id != 0) ids.push_back(column.id);
  std::int32_t others = 0;
  const auto stored = table;
  return stored.findColumns(ids) ? stored.all(e, {.order = "StuRefNum,Date"}, rows) : stored.count(e, {}, others);
}
}  // namespace

Rc SqlFetchAll_HealthHistory(SqlErrorList& e, std::vector<HealthHistoryRec>& records) {
  return History.all(e, {}, records);
}

Rc SqlFetchByRecordType_HealthHistory(SqlErrorList& e, std::vector<HealthHistoryRec>& records,
                                      std::span<const std::int64_t> recordTypes) {
  return History.all(e, {.where = History.isAny(3, recordTypes), .order = "StuRefNum,AutoSequenceID"}, records);
}

Rc SqlFetchAll_Immunizations(SqlErrorList& e, std::vector<ImmunizationRec>& records) {
  return readKnown(Immunizations, e, records);
}

Rc SqlInsert_HealthHistory(SqlErrorList& e, std::span<const HealthHistoryRec> records) {
  return History.insert(e, records);
}
Rc SqlInsert_Immunizations(SqlErrorList& e, std::span<const ImmunizationRec> records) {
  return Immunizations.insert(e, records);
}
Rc SqlInsert_HealthNotes(SqlErrorList& e, std::span<const HealthNoteRec> records) { return Notes.insert(e, records); }
