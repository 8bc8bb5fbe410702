#include "sql/tables/Sql_Staff.h"

#include "sql/tables/named_columns.h"

// Columns with record numbers, from 1, and texts with their own widths.
#define INDEX(member, name) indexCol<&Row::member, Row>(name)
#define TEXT(name, width) col<&Row::name, Row>(1, #name, Sql::VarChar, width)

namespace {
template <auto P, class R>
constexpr Column<R> indexCol(const char* name) {
  auto column = col<P, R>(1, name, Sql::SmallInt);
  column.out = [](const R& r, Value& v) { v.i = r.*P + 1; };
  column.in = [](R& r, const Value& v) { r.*P = static_cast<std::int16_t>(v.i - 1); };
  return column;
}

namespace licensed {
using Row = LicensedStaffRec;
// clang-format off
constexpr auto columns = Numbered<Row>({
    INDEX(Index, "RecordNum"), TEXT(StaffLastName, 30), TEXT(StaffFirstName, 20), TEXT(StaffMiddleName, 20),
    COLUMN(FileFolderNum), TEXT(SSN, 9), TEXT(Gender, 2), TEXT(Birthdate, 8), COLUMN(EthnicityNum),
    COLUMN(NewLicStaffNum), COLUMN(InacTerminateNum), COLUMN(BaseSalaryNum), COLUMN(HighEducLvlNum),
    COLUMN(WeeksWorkedNum), COLUMN(YrsSuperNum), COLUMN(YrsPrincNum), COLUMN(YrsClassTeacherNum), COLUMN(YrsOtherNum),
    TEXT(OutOfDistAssg, 1), TEXT(FullOrPartTime, 1), COLUMN(QELTeacher), COLUMN(QELTeacherNum),
    COLUMN(EthnicityHispanic), COLUMN(EthnicityIndian), COLUMN(EthnicityAsian), COLUMN(EthnicityBlack),
    COLUMN(EthnicityPacificIslander), COLUMN(EthnicityWhite)
});
// clang-format on
const Table<Row> T{names::Staff_Licensed, columns, {1}};
}  // namespace licensed

namespace nonlicensed {
using Row = NonlicensedStaffRec;
// clang-format off
constexpr auto columns = Numbered<Row>({
    INDEX(Index, "RecordNum"), TEXT(StaffLastName, 30), TEXT(StaffFirstName, 20), TEXT(StaffMiddleName, 20),
    TEXT(SSN, 9), TEXT(Birthdate, 8), COLUMN(EthnicityNum), TEXT(Gender, 2), TEXT(FullOrPartTime, 1),
    COLUMN(NewNonLicStaffNum), COLUMN(EmployClassNum), COLUMN(HrsPerWkNum), COLUMN(DistOfContrNum),
    COLUMN(DistContrTypNum), COLUMN(SchlOfAssignNum), COLUMN(EthnicityHispanic), COLUMN(EthnicityIndian),
    COLUMN(EthnicityAsian), COLUMN(EthnicityBlack), COLUMN(EthnicityPacificIslander), COLUMN(EthnicityWhite)
});
// clang-format on
const Table<Row> T{names::Staff_Nonlicensed, columns, {1}};
}  // namespace nonlicensed

namespace assignments {
using Row = StaffAssignmentRec;
// clang-format off
constexpr auto columns = Numbered<Row>({
    INDEX(Index, "RecordNum"), INDEX(ParentStaffRecNum, "ParentStaffRecNum"), COLUMN(DistOfServNum),
    COLUMN(DistOfServType), COLUMN(GradeLevel), COLUMN(SchoolNumber), COLUMN(AssignCode), TEXT(TeachingMode, 2),
    COLUMN(PeriodsPerWeek), COLUMN(PeriodLength), COLUMN(NumberOfPupils), COLUMN(FromCourseNum), COLUMN(FromPeriodNum)
});
// clang-format on
const Table<Row> T{names::Staff_Assignments, columns, {1}};
}  // namespace assignments
}  // namespace

const Table<LicensedStaffRec>& LicensedStaffRec::table() { return licensed::T; }
const Table<NonlicensedStaffRec>& NonlicensedStaffRec::table() { return nonlicensed::T; }
const Table<StaffAssignmentRec>& StaffAssignmentRec::table() { return assignments::T; }
Cond StaffAssignmentRec::of(int licensedStaff) { return assignments::T.eq(2, {.i = licensedStaff + 1}); }
