#include "sql/tables/Sql_EnrollmentHistoryV3.h"

#include "sql/tables/named_columns.h"

namespace {
using Row = ItemRow<EnrollmentHistoryRecord>;
constexpr Column<Row> isUsed{
    1, "IsUsed", Sql::Boolean, 0, [](const Row&, Value& v) { v.i = 1; }, [](Row&, const Value&) {}};
// clang-format off
constexpr auto columns = Numbered<Row>({
    COLUMN(StuRefNum, Sql::BigInt), COLUMN_AS("SequenceID", place), isUsed, COLUMN(ReceivedEducationalService),
    COLUMN(ResidentDistrict, Sql::BigInt), COLUMN(ResidentCounty), COLUMN(FTE), COLUMN(EntryCode), COLUMN(ExitCode),
    COLUMN(EntryDate), COLUMN(ExitDate),  // stored as numbers
    COLUMN(DestinationLocation), COLUMN(DestinationCode), COLUMN(FosterCare), COLUMN(CpiDualEnrollment),
    COLUMN(ServiceOrFacilityType), COLUMN(ServiceProviderOrFacility), COLUMN(AccountableDistrict),
    COLUMN(NonPublicSchoolNumber),
    AddedLater{COLUMN(EntryType)}, AddedLater{COLUMN(JrSrRule)}, AddedLater{COLUMN(IepLevel)}});
// clang-format on
const StudentLists<EnrollmentHistoryRecord> T{names::EnrollmentHistoryV3, columns, {1, 2}, "StuRefNum,SequenceID"};
}  // namespace

Rc SqlFetchByStuRefNum_EnrollmentHistoryV3(SqlErrorList& e, std::vector<EnrollmentHistoryRecord>& history,
                                           std::uint32_t stuRefNum, bool lock) {
  return T.read(e, history, stuRefNum, lock);
}

Rc SqlFetchAll_EnrollmentHistoryV3(SqlErrorList& e, ByStuRefNum<EnrollmentHistoryRecord>& students) {
  return T.readAll(e, students);
}

Rc SqlWriteStudent_EnrollmentHistoryV3(SqlErrorList& e, std::uint32_t stuRefNum,
                                       const std::vector<EnrollmentHistoryRecord>& history) {
  return T.write(e, stuRefNum, history);
}

Rc SqlWriteStudents_EnrollmentHistoryV3(SqlErrorList& e, const ByStuRefNum<EnrollmentHistoryRecord>& students) {
  return T.write(e, students);
}
