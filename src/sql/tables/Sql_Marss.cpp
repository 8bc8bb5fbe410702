#include "sql/tables/Sql_Marss.h"

#include "sql/tables/named_columns.h"

namespace {
// clang-format off
constexpr auto lineColumns = Numbered<ItemRow<MarssStatusLine>>({
    COLUMN(StuRefNum, Sql::BigInt), COLUMN_AS("SequenceID", place), COLUMN(ResidentDistrictNumber),
    COLUMN(PercentEnrolled), COLUMN(MembershipDays), COLUMN(DaysAttended), COLUMN(PSEOHours), COLUMN(StatusStartDate),
    COLUMN(StatusEndDate), COLUMN(Grade), COLUMN(DistrictType), COLUMN(StateAidCategory),
    COLUMN(LastLocationOfAttendance), COLUMN(StatusEndCode), COLUMN(SpecialEdEvalStatus), COLUMN(IsHomeBound),
    COLUMN(SpecialEdInstrSetting), COLUMN(IsPSEOParticipation), COLUMN(SpecialEdServHours), COLUMN(TransportingDistNum),
    COLUMN(TransportingDistType), COLUMN(TransportationCode), COLUMN(PrimaryDisability)});
constexpr auto contactColumns = Numbered<MarssContactRecord>({
    COLUMN(DistrictNumber), COLUMN(DistrictName), COLUMN(ContactName), COLUMN(Type), COLUMN(Phone), COLUMN(Fax),
    COLUMN(Address), COLUMN(City), COLUMN(State), COLUMN(Zip), COLUMN(Email), COLUMN(StartDate)});
// clang-format on
const StudentLists<MarssStatusLine> Lines{names::Marss, lineColumns, {1, 2}, "StuRefNum,SequenceID"};
const Table<MarssContactRecord> Contacts{names::MarssContacts, contactColumns, {1}};
}  // namespace

std::vector<MarssStatusLine> JoinMarssLines(const std::vector<MarssStatusLine>& latest,
                                            const std::vector<MarssStatusLine>& stored,
                                            const std::vector<MarssStatusLine>& now, Overlap& both) {
  if (latest.size() != stored.size() || now.size() != stored.size()) return JoinValue(latest, stored, now, both);
  using Row = ItemRow<MarssStatusLine>;
  std::vector<MarssStatusLine> joined;
  for (std::size_t n = 0; n < now.size(); ++n)
    joined.push_back(JoinColumns(Lines, Row{latest[n]}, Row{stored[n]}, Row{now[n]}, both));
  return joined;
}

Rc SqlFetchByStuRefNum_Marss(SqlErrorList& e, std::vector<MarssStatusLine>& lines, std::uint32_t stuRefNum, bool lock) {
  return Lines.read(e, lines, stuRefNum, lock);
}
Rc LoadFileIntoMem_Marss(SqlErrorList& e, ByStuRefNum<MarssStatusLine>& students) { return Lines.readAll(e, students); }
Rc SqlWriteStudent_Marss(SqlErrorList& e, std::uint32_t stuRefNum, const std::vector<MarssStatusLine>& lines) {
  return Lines.write(e, stuRefNum, lines);
}
Rc SqlWriteStudents_Marss(SqlErrorList& e, const ByStuRefNum<MarssStatusLine>& students) {
  return Lines.write(e, students);
}

Rc SqlFetchAll_MarssContacts(SqlErrorList& e, std::vector<MarssContactRecord>& contacts) {
  return Contacts.all(e, {}, contacts);
}
Rc SqlInsert_MarssContacts(SqlErrorList& e, const MarssContactRecord& contact) { return Contacts.insert(e, contact); }
