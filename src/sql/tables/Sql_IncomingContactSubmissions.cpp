#include <utility>

#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/named_columns.h"

namespace {
// A number that no contact can have reads as 0: its low bytes might be another family's.
constexpr Column<IncomingContactSubmission> contactColumn() {
  Column<IncomingContactSubmission> column = COLUMN(FamRefNum, Sql::BigInt);
  column.in = [](IncomingContactSubmission& sent, const Value& v) {
    sent.FamRefNum = !v.null && std::in_range<std::uint32_t>(v.i) ? static_cast<std::uint32_t>(v.i) : 0;
  };
  return column;
}

// clang-format off
constexpr auto columns = Numbered<IncomingContactSubmission>({
    COLUMN(AutoSequenceID, Sql::Integer, "NOT NULL AUTO_INCREMENT"), unread<IncomingContactSubmission>("DateTime", Sql::DateTime),
    contactColumn(), COLUMN(Version), COLUMN(Title), COLUMN(FirstName), COLUMN(LastName),
    COLUMN(Address), COLUMN(City), COLUMN(State), COLUMN(Zip), COLUMN(Email),
    COLUMN_AS("Phone1", Phone[0]), COLUMN_AS("Phone2", Phone[1]), COLUMN_AS("Phone3", Phone[2]), COLUMN_AS("Phone4", Phone[3]),
    COLUMN_AS("PhoneType1", PhoneType[0]), COLUMN_AS("PhoneType2", PhoneType[1]),
    COLUMN_AS("PhoneType3", PhoneType[2]), COLUMN_AS("PhoneType4", PhoneType[3]),
    COLUMN_AS("Description1", Description[0]), COLUMN_AS("Description2", Description[1]),
    COLUMN_AS("Description3", Description[2]), COLUMN_AS("Description4", Description[3]),
    COLUMN(Comment)});
// clang-format on
const Table<IncomingContactSubmission> T{names::IncomingContactSubmissions, columns, {1}};
}  // namespace

Rc SqlFetchByAutoSequenceID_IncomingContactSubmissions(SqlErrorList& e, IncomingContactSubmission& next,
                                                       std::int32_t after) {
  return T.one(e, {.where = {"AutoSequenceID>?", {Arg(after)}}, .order = "AutoSequenceID LIMIT 1"}, next);
}

Rc SqlDeleteByAutoSequenceID_IncomingContactSubmissions(SqlErrorList& e, std::int32_t autoSequenceID) {
  return T.remove(e, {"AutoSequenceID=?", {Arg(autoSequenceID)}});
}
