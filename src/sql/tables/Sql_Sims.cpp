#include "sql/tables/Sql_Sims.h"

#include "sql/tables/named_columns.h"

namespace {
struct Row : SimsRow {
  std::uint32_t StuRefNum = 0;
  std::int16_t SequenceID = 0;  // a student has one row
};
constexpr auto columns = Numbered<Row>({COLUMN(StuRefNum, Sql::BigInt), COLUMN(SequenceID), COLUMN(PercentEnrolled),
                                        COLUMN(MembershipDays), COLUMN(DaysAttended), COLUMN(StatusStartDate),
                                        COLUMN(StatusEndDate), COLUMN(Quasigrade), COLUMN(StatusEndCode)});
const Table<Row> T{names::Sims, columns, {1}};
}  // namespace

SimsRow JoinSimsRows(const SimsRow& latest, const SimsRow& stored, const SimsRow& now, Overlap& both) {
  return JoinColumns(T, Row{latest}, Row{stored}, Row{now}, both);
}

Rc SqlFetchByStuRefNum_Sims(SqlErrorList& e, std::optional<SimsRow>& record, std::uint32_t stuRefNum, bool lock) {
  Row row;
  const Rc rc = T.one(e, {.where = OfStudent(stuRefNum), .lock = lock}, row);
  if (SqlSucceeded(rc)) record = row;
  if (SqlIsNoData(rc)) record.reset();
  return SqlIsNoData(rc) ? Rc{0} : rc;
}

Rc SqlFetchAll_Sims(SqlErrorList& e, std::unordered_map<std::uint32_t, SimsRow>& students) {
  students.clear();
  return T.each(e, {}, [&](const Row& row) { students[row.StuRefNum] = row; });
}

Rc SqlWriteStudents_Sims(SqlErrorList& e, const std::unordered_map<std::uint32_t, SimsRow>& students) {
  std::vector<Row> rows;
  for (const auto& [stuRefNum, record] : students) {
    if (const Rc rc = RefuseNobody(e, stuRefNum); !SqlSucceeded(rc)) return rc;
    rows.push_back({record, stuRefNum});
  }
  return T.save(e, rows);
}

Rc SqlWriteStudent_Sims(SqlErrorList& e, std::uint32_t stuRefNum, const std::optional<SimsRow>& record) {
  if (const Rc rc = RefuseNobody(e, stuRefNum); !SqlSucceeded(rc)) return rc;
  return record ? T.save(e, Row{*record, stuRefNum}) : T.remove(e, OfStudent(stuRefNum));
}
