#include "sql/tables/Sql_Contacts.h"

#include <algorithm>

#include "sql/tables/Sql_DeletedNumbers.h"
#include "sql/tables/named_columns.h"

namespace {
// clang-format off
constexpr auto columns = Numbered<ContactRecord>({
    COLUMN(FamRefNum), COLUMN(Title), COLUMN(FirstName), COLUMN(LastName), COLUMN(Address), COLUMN(City),
    COLUMN(State), COLUMN(Zip), COLUMN(Email), COLUMN(SupervisorPassword),
    COLUMN_AS("Phone01_Type", Phones[0].Type), COLUMN_AS("Phone01_Number", Phones[0].Number),
    COLUMN_AS("Phone01_Description", Phones[0].Description),
    COLUMN_AS("Phone02_Type", Phones[1].Type), COLUMN_AS("Phone02_Number", Phones[1].Number),
    COLUMN_AS("Phone02_Description", Phones[1].Description),
    COLUMN_AS("Phone03_Type", Phones[2].Type), COLUMN_AS("Phone03_Number", Phones[2].Number),
    COLUMN_AS("Phone03_Description", Phones[2].Description),
    COLUMN_AS("Phone04_Type", Phones[3].Type), COLUMN_AS("Phone04_Number", Phones[3].Number),
    COLUMN_AS("Phone04_Description", Phones[3].Description),
    COLUMN(DateStamp, Sql::DateTime)});
// clang-format on
const Table<ContactRecord> T{names::Contacts, columns, {1}};

Cond contact(std::uint32_t famRefNum) { return {"FamRefNum=?", {Arg(famRefNum)}}; }
}  // namespace

Rc SqlLoadAll_Contacts(SqlErrorList& e, std::vector<ContactRecord>& contacts) { return T.all(e, {}, contacts); }

Rc SqlFetchByFamRefNum_Contacts(SqlErrorList& e, ContactRecord& found, std::uint32_t famRefNum, bool lock) {
  const Rc rc = T.one(e, {.where = contact(famRefNum), .lock = lock}, found);
  if (!SqlIsNoData(rc)) return rc;
  found = {};
  return 0;
}

Rc SqlInsert_Contacts(SqlErrorList& e, const ContactRecord& made) { return T.insert(e, made); }
Rc SqlInsert_Contacts(SqlErrorList& e, std::span<const ContactRecord> made) { return T.insert(e, made); }
Rc SqlSave_Contacts(SqlErrorList& e, const ContactRecord& changed) { return T.save(e, changed); }
Rc SqlDelete_Contacts(SqlErrorList& e, std::uint32_t famRefNum) { return SqlRemoveNumbered(e, T, contact(famRefNum)); }

Rc SqlGetFamRefNumsByName_Contacts(SqlErrorList& e, std::vector<ContactName>& contacts) {
  contacts.clear();
  return T.each(e, {.order = "LastName,FirstName,FamRefNum", .only = {1, 3, 4}}, [&](const ContactRecord& c) {
    contacts.push_back({c.FamRefNum, c.FirstName, c.LastName});
  });
}

Rc SqlFetchTakenFamRefNums(SqlErrorList& e, std::vector<std::uint32_t>& ascending) {
  std::vector<std::uint32_t> taken;
  for (const TableName* table : {&names::Contacts, &names::StuContactRef, &names::IncomingContactSubmissions,
                                 &names::ContactLunchTransactions}) {
    const Rc rc = SqlDefaultConnection.rows(e, "SELECT DISTINCT FamRefNum FROM `" + table->text() + "`", {},
                                            [&](auto row) { taken.push_back(static_cast<std::uint32_t>(row[0].i)); });
    // Not every district has all of these tables.
    if (!SqlSucceeded(rc) && SqlStateToErrorCode(e) != SqlCode::NoSuchTable) return rc;
  }
  std::vector<std::int64_t> deleted;
  if (const Rc rc = SqlFetch_DeletedNumbers(e, deleted, T.name()); !SqlSucceeded(rc)) return rc;
  taken.insert(taken.end(), deleted.begin(), deleted.end());
  std::ranges::sort(taken);
  taken.erase(std::ranges::unique(taken).begin(), taken.end());
  ascending = std::move(taken);
  return 0;
}
