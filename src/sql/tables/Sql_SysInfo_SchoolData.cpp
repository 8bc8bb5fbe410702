#include <algorithm>

#include "sql/tables/Sql_SysInfo.h"
#include "sql/tables/named_columns.h"

namespace {
struct Row : SchoolDataLine, SchoolDataOfBuilding {  // what concerns the whole building is in every row
  std::int16_t LineNumber = 0, GradeLevel = 0;
};
// clang-format off
#define OPTION(name, n) COLUMN_AS("IsOptionalChecked_" name, IsOptionalChecked[n])
constexpr auto columns = Numbered<Row>({
    COLUMN(LineNumber), COLUMN(GradeLevel), COLUMN(KindergartenIndicator), COLUMN(SchoolGradeData01),
    COLUMN(SchoolGradeData02), COLUMN(SchoolGradeData03), COLUMN(SchoolGradeData04), COLUMN(SchoolGradeData05),
    LETTER_OR_BLANK(TitleOne), COLUMN(BuildingNumber), COLUMN(YearCapture), COLUMN(ThirdFridayDate),
    COLUMN(TranscriptContactRef), COLUMN(IsExcessiveGpa), COLUMN(MaxGpa), COLUMN(MinGpa),
    OPTION("Suffix", 0), OPTION("FosterCare", 1), OPTION("LocalStudentId", 2), OPTION("SocialSecurityNumber", 3),
    OPTION("ResidentDistrictCode", 4), OPTION("ResidentDistrictName", 5), OPTION("EntryDateIntoDistrict", 6),
    OPTION("MostRecentExitDate", 7), OPTION("DaysEnrolled", 8), OPTION("DaysPresent", 9), OPTION("GiftedTalented", 10),
    OPTION("Immigrant", 11), OPTION("Migrant", 12), OPTION("Homeless", 13), OPTION("EarlyInterveningServices", 14),
    OPTION("Assessments", 15), OPTION("ReasonNoAssessment", 16), OPTION("ExcessiveGpa", 17), COLUMN(GradeScale)});
// clang-format on
const Table<Row> T{names::SysInfo_SchoolData, columns, {1, 2}};
constexpr std::int16_t kindergartens = 7;
}  // namespace

Rc SqlLoadAll_SysInfo_SchoolData(SqlErrorList& e, SchoolDataRecord& record) {
  SchoolDataRecord stored;
  const Rc rc = T.each(e, {.order = "LineNumber"}, [&](const Row& row) {
    if (row.LineNumber < 1 || row.LineNumber > static_cast<int>(stored.Lines.size())) return;
    SchoolDataLine& line = stored.Lines[static_cast<std::size_t>(row.LineNumber - 1)];
    line = row;
    if (row.LineNumber > kindergartens || !line.KindergartenIndicator) line.KindergartenIndicator = ' ';
    static_cast<SchoolDataOfBuilding&>(stored) = row;
  });
  if (SqlSucceeded(rc)) record = stored;
  return rc;
}

Rc SqlWriteAll_SysInfo_SchoolData(SqlErrorList& e, const SchoolDataRecord& record) {
  std::vector<Row> rows;
  for (std::int16_t n = 1; const SchoolDataLine& line : record.Lines) {
    rows.push_back({line, record, n, std::max<std::int16_t>(0, n - kindergartens)});
    if (n++ > kindergartens) rows.back().KindergartenIndicator = '0';
  }
  return T.replace(e, {}, rows);
}
