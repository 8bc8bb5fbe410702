#include "sql/tables/Sql_Removals.h"

#include "sql/tables/named_columns.h"

namespace {
constexpr auto columns = Numbered<ItemRow<RemovalRecord>>(
    {COLUMN(StuRefNum, Sql::BigInt), COLUMN(Date, Sql::Date), COLUMN(Type), COLUMN(Reason), COLUMN(LengthInDays),
     LETTER_OR_BLANK(WeaponType), COLUMN(IsInjuryIndicator), COLUMN(IsEdServedDuringExpulsion), COLUMN(IsUnsafeChoice),
     COLUMN(ID)});
const StudentLists<RemovalRecord> T{names::Removals, columns, {1, 2}, "StuRefNum,Date"};
}  // namespace

Rc SqlFetchOneStudent_Removals(SqlErrorList& e, std::vector<RemovalRecord>& removals, std::uint32_t stuRefNum,
                               bool lock) {
  return T.read(e, removals, stuRefNum, lock);
}
Rc SqlFetchAll_Removals(SqlErrorList& e, ByStuRefNum<RemovalRecord>& students) { return T.readAll(e, students); }
Rc SqlWriteStudent_Removals(SqlErrorList& e, std::uint32_t stuRefNum, const std::vector<RemovalRecord>& removals) {
  return T.write(e, stuRefNum, removals);
}
