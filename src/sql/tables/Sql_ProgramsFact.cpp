#include "sql/tables/Sql_ProgramsFact.h"

#include "sql/tables/named_columns.h"

namespace {
using Row = ItemRow<ProgramFactRecord>;
constexpr auto columns =
    Numbered<Row>({COLUMN(StuRefNum, Sql::BigInt, "NOT NULL DEFAULT '0'"), COLUMN_AS("ProgramFactID", place),
                   COLUMN(Type), COLUMN(Participation), COLUMN(TechnicalSkills), COLUMN(BeginningDate, Sql::Date),
                   COLUMN(EndingDate, Sql::Date), col<&Row::SchoolCode, Row>(1, "SchoolCode", Sql::VarChar, 11)});
const StudentLists<ProgramFactRecord> T{names::ProgramsFact, columns, {1, 2}, "StuRefNum,ProgramFactID"};
}  // namespace

Rc SqlFetchStudent_ProgramFacts(SqlErrorList& e, std::vector<ProgramFactRecord>& facts, std::uint32_t stuRefNum,
                                bool lock) {
  return T.read(e, facts, stuRefNum, lock);
}
Rc SqlFetchAll_ProgramFacts(SqlErrorList& e, ByStuRefNum<ProgramFactRecord>& students) {
  return T.readAll(e, students);
}
Rc SqlWriteStudent_ProgramFacts(SqlErrorList& e, std::uint32_t stuRefNum, const std::vector<ProgramFactRecord>& facts) {
  return T.write(e, stuRefNum, facts);
}
