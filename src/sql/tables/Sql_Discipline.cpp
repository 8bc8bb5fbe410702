#include "sql/tables/Sql_Discipline.h"

#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

namespace {
constexpr auto columns = Numbered<DisciplineRec>(
    {COLUMN(RecordNum, Sql::Integer, "NOT NULL AUTO_INCREMENT"), COLUMN(StuRefNum), COLUMN(ViolationCode),
     COLUMN(ConsequenceCode1), COLUMN(ConsequenceCode2), COLUMN(DateAndTime, Sql::DateTime), COLUMN(Locations),
     COLUMN(ReportingPerson), COLUMN(Comment1), COLUMN(Comment2)});
const Table<DisciplineRec> T{names::Discipline, columns, {1}};

struct CodeName {
  std::int16_t code = 0;
  FixedText<32> name;
};
constexpr auto violations = Numbered<CodeName>({COLUMN_AS("ViolationNumber", code), COLUMN_AS("Violation", name)});
constexpr auto consequences =
    Numbered<CodeName>({COLUMN_AS("ConsequenceNumber", code), COLUMN_AS("Consequence", name)});
const Table<CodeName> Violations{names::Violations, violations, {}},
    Consequences{names::Consequences, consequences, {}};

Rc read(const Table<CodeName>& table, SqlErrorList& e, DisciplineCodeNames& codes, bool lock) {
  DisciplineCodeNames stored;
  const Rc rc = table.each(e, {.lock = lock}, [&](const CodeName& r) {
    if (r.code >= 1 && r.code <= 99) stored[static_cast<std::size_t>(r.code)] = r.name;
  });
  if (SqlSucceeded(rc)) codes = stored;
  return rc;
}
Rc write(const Table<CodeName>& table, SqlErrorList& e, const DisciplineCodeNames& codes) {
  std::vector<CodeName> rows;
  for (std::int16_t code = 1; code <= 99; ++code) rows.push_back({code, codes[static_cast<std::size_t>(code)]});
  return table.replace(e, {}, rows);
}

Cond record(std::int32_t recordNum) { return {"RecordNum=?", {Arg(recordNum)}}; }
}  // namespace

Rc SqlFetchAll_Discipline(SqlErrorList& e, std::vector<DisciplineRec>& records, const DisciplineQuery& query) {
  Cond where;
  if (query.stuRefNum) where = OfStudent(query.stuRefNum);
  if (query.from) where = where && Cond{"DateAndTime>=?", {Arg_DateTime(query.from)}};
  if (query.to) where = where && Cond{"DateAndTime<=?", {Arg_DateTime(query.to)}};
  return T.all(
      e, {.where = where, .order = query.byPerson ? "ReportingPerson,DateAndTime,RecordNum" : "DateAndTime,RecordNum"},
      records);
}

Rc SqlFetchByRecordNum_Discipline(SqlErrorList& e, DisciplineRec& found, std::int32_t recordNum) {
  return T.one(e, {.where = record(recordNum)}, found);
}

Rc SqlSaveRecord_Discipline(SqlErrorList& e, DisciplineRec& changed) {
  Rc rc = RefuseNobody(e, changed.StuRefNum);
  if (!SqlSucceeded(rc)) return rc;
  if (changed.RecordNum != 0) {
    std::int32_t stored = 0;
    rc = T.count(e, record(changed.RecordNum), stored);
    if (SqlSucceeded(rc)) rc = stored ? T.update(e, changed, record(changed.RecordNum)) : SqlNoData;
    return rc;
  }
  AllOrNothing writing;
  std::int32_t number = 0;
  rc = T.insert(e, changed);
  if (SqlSucceeded(rc))
    rc = SqlDefaultConnection.rows(e, "SELECT LAST_INSERT_ID()", {},
                                   [&](auto row) { number = static_cast<std::int32_t>(row[0].i); });
  if (SqlSucceeded(rc)) rc = writing.commit(e);
  if (SqlSucceeded(rc)) changed.RecordNum = number;
  return rc;
}

Rc SqlDelete_Discipline(SqlErrorList& e, std::int32_t recordNum) { return T.remove(e, record(recordNum)); }

Rc SqlFetchAll_Violations(SqlErrorList& e, DisciplineCodeNames& codes, bool lock) {
  return read(Violations, e, codes, lock);
}
Rc SqlFetchAll_Consequences(SqlErrorList& e, DisciplineCodeNames& codes, bool lock) {
  return read(Consequences, e, codes, lock);
}
Rc SqlWriteAll_Violations(SqlErrorList& e, const DisciplineCodeNames& codes) { return write(Violations, e, codes); }
Rc SqlWriteAll_Consequences(SqlErrorList& e, const DisciplineCodeNames& codes) { return write(Consequences, e, codes); }
