// Settings with one row for each number of a fixed range. All rows are written together, empty ones included.
#include <algorithm>

#include "sql/locks.h"
#include "sql/tables/Sql_SysInfo.h"
#include "sql/tables/named_columns.h"

namespace {
// Puts every row at its number, counted from `first`; skips rows with other numbers.
template <class R, std::size_t N>
Rc load(SqlErrorList& e, const Table<R>& table, int first, std::array<R, N>& rows, std::size_t* found = nullptr,
        std::int16_t lock = 0) {
  return table.each(e, {.lock = lock}, [&](const R& r) {
    const int n = r.number - first;
    if (n >= 0 && n < static_cast<int>(N)) rows[static_cast<std::size_t>(n)] = r;
    if (found) ++*found;
  });
}
template <class R, std::size_t N>
Rc write(SqlErrorList& e, const Table<R>& table, int first, std::array<R, N>& rows) {
  for (R& r : rows) r.number = static_cast<std::int16_t>(first++);
  return table.replace(e, {}, rows);
}
// For teachers and rooms, which other tables refer to by number.
template <class R>
Rc loadHundred(SqlErrorList& e, const Table<R>& table, std::array<R, 100>& rows, std::int16_t lock) {
  std::size_t found = 0;
  const Rc rc = load(e, table, 0, rows, &found, lock);
  if (!SqlSucceeded(rc) || found <= rows.size()) return rc;
  AddProgramErrorToErrorList(e, Fmt("There are too many records.\n\nTable: %s", table.name().c_str()));
  return -1;
}

namespace teachers {
struct Row : TeacherLogin, TeacherDemographic {
  std::int16_t number = 0;
  FixedText<16> Teacher;
  FixedText<50> Email;
  FixedText<18> FormerLastName;
};
// clang-format off
constexpr auto columns = Numbered<Row>({
    COLUMN_AS("TeacherNumber", number), COLUMN(Teacher), COLUMN(Username), COLUMN(Password),
    COLUMN(Email), COLUMN(FirstName), COLUMN(LastName), COLUMN(FileFolder), COLUMN(TeacherID), COLUMN(SortOrder),
    COLUMN(SortGroup), COLUMN(Active, Sql::Boolean), COLUMN(FormerLastName)
});
// clang-format on
const Table<Row> T{names::SysInfo_Teachers, columns, {}};
}  // namespace teachers

namespace rooms {
struct Row {
  std::int16_t number = 0;
  FixedText<16> Room;
  std::int16_t Site = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN_AS("RoomNumber", number), COLUMN(Room), COLUMN(Site)});
const Table<Row> T{names::SysInfo_Rooms, columns, {}};
}  // namespace rooms

namespace reasons {
struct Row {
  std::int16_t number = 0;
  bool IsValidReason = false;
  FixedText<16> Reasons;
};
constexpr auto columns = Numbered<Row>({COLUMN_AS("LineNumber", number), COLUMN(IsValidReason), COLUMN(Reasons)});
const Table<Row> T{names::SysInfo_Reasons, columns, {1}};
}  // namespace reasons

namespace cutoffs {
struct Row : AttendanceCutoff {
  std::int16_t number = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN_AS("Grade", number), COLUMN(HalfDayCutoff), COLUMN(FullDayCutoff)});
const Table<Row> T{names::SysInfo_Cutoffs, columns, {1}};
}  // namespace cutoffs

struct ByteRow {
  std::int16_t number = 0;
  std::uint8_t value = 0;
};
constexpr auto endingColumns = Numbered<ByteRow>({COLUMN_AS("LineNumber", number), COLUMN_AS("Value", value)});
const Table<ByteRow> EndingDays{names::EndingDays, endingColumns, {1}};

constexpr auto specialColumns = Numbered<ByteRow>({COLUMN_AS("DayNumber", number), COLUMN_AS("AttCode", value)});
struct SpecialAtt : Table<ByteRow> {
  SpecialAtt(TableName& name) : Table(name, specialColumns, {1}) {}
};
// By grade column.
const SpecialAtt SpecialDays[] = {
    names::SysInfo_SpecialAtt_KA, names::SysInfo_SpecialAtt_KB, names::SysInfo_SpecialAtt_KC,
    names::SysInfo_SpecialAtt_KD, names::SysInfo_SpecialAtt_EC, names::SysInfo_SpecialAtt_HK,
    names::SysInfo_SpecialAtt_KG, names::SysInfo_SpecialAtt_01, names::SysInfo_SpecialAtt_02,
    names::SysInfo_SpecialAtt_03, names::SysInfo_SpecialAtt_04, names::SysInfo_SpecialAtt_05,
    names::SysInfo_SpecialAtt_06, names::SysInfo_SpecialAtt_07, names::SysInfo_SpecialAtt_08,
    names::SysInfo_SpecialAtt_09, names::SysInfo_SpecialAtt_10, names::SysInfo_SpecialAtt_11,
    names::SysInfo_SpecialAtt_12,
};
}  // namespace

Rc SqlLoadAll_SysInfo_Teachers(SqlErrorList& e, TeacherRoomTables& tables, std::int16_t lock) {
  std::array<teachers::Row, 100> rows;
  const Rc rc = loadHundred(e, teachers::T, rows, lock);
  if (!SqlSucceeded(rc)) return rc;
  for (std::size_t n = 0; n < rows.size(); ++n) {
    tables.TeacherNames[n] = rows[n].Teacher;
    tables.TeacherLogins[n] = rows[n];
    tables.TeacherEmails[n] = rows[n].Email;
    tables.TeacherDemographics[n] = rows[n];
    tables.TeacherFormerLastNames[n] = rows[n].FormerLastName;
  }
  return rc;
}

Rc SqlWriteAll_SysInfo_Teachers(SqlErrorList& e, const TeacherRoomTables& tables) {
  std::array<teachers::Row, 100> rows;
  for (std::size_t n = 0; n < rows.size(); ++n)
    rows[n] = {tables.TeacherLogins[n], tables.TeacherDemographics[n], 0,
               tables.TeacherNames[n],  tables.TeacherEmails[n],       tables.TeacherFormerLastNames[n]};
  return write(e, teachers::T, 0, rows);
}

Rc SqlLoadAll_SysInfo_Rooms(SqlErrorList& e, TeacherRoomTables& tables, std::int16_t lock) {
  std::array<rooms::Row, 100> rows;
  const Rc rc = loadHundred(e, rooms::T, rows, lock);
  if (!SqlSucceeded(rc)) return rc;
  for (std::size_t n = 0; n < rows.size(); ++n) {
    tables.RoomNames[n] = rows[n].Room;
    tables.RoomSites[n] = rows[n].Site;
  }
  return rc;
}

Rc SqlWriteAll_SysInfo_Rooms(SqlErrorList& e, const TeacherRoomTables& tables) {
  std::array<rooms::Row, 100> rows;
  for (std::size_t n = 0; n < rows.size(); ++n) rows[n] = {0, tables.RoomNames[n], tables.RoomSites[n]};
  return write(e, rooms::T, 0, rows);
}

Rc SqlLoadAll_SysInfo_Reasons(SqlErrorList& e, ReasonsAndCutoffs& settings) {
  std::array<reasons::Row, 100> rows;
  const Rc rc = load(e, reasons::T, 0, rows);
  if (!SqlSucceeded(rc)) return rc;
  for (std::size_t n = 0; n < rows.size(); ++n) {
    settings.ReasonTexts[n] = rows[n].Reasons;
    settings.ReasonValidFlags[n] = rows[n].IsValidReason;
  }
  return rc;
}

Rc SqlWriteAll_SysInfo_Reasons(SqlErrorList& e, const ReasonsAndCutoffs& settings) {
  std::array<reasons::Row, 100> rows;
  for (std::size_t n = 0; n < rows.size(); ++n) rows[n] = {0, settings.ReasonValidFlags[n], settings.ReasonTexts[n]};
  return write(e, reasons::T, 0, rows);
}

Rc SqlLoadAll_SysInfo_Cutoffs(SqlErrorList& e, ReasonsAndCutoffs& settings) {
  std::array<cutoffs::Row, 13> rows;
  const Rc rc = load(e, cutoffs::T, 0, rows);
  if (SqlSucceeded(rc)) std::ranges::copy(rows, settings.AttendanceCutoffs.begin());
  return rc;
}

Rc SqlWriteAll_SysInfo_Cutoffs(SqlErrorList& e, const ReasonsAndCutoffs& settings) {
  std::array<cutoffs::Row, 13> rows;
  for (std::size_t n = 0; n < rows.size(); ++n) rows[n] = {settings.AttendanceCutoffs[n]};
  return write(e, cutoffs::T, 0, rows);
}

Rc SqlFetchByLineNumber_EndingDays(SqlErrorList& e, EndingDayNumbers& days) {
  std::array<ByteRow, 8> rows;
  const Rc rc = load(e, EndingDays, 1, rows);
  if (SqlSucceeded(rc)) std::ranges::transform(rows, days.begin(), &ByteRow::value);
  return rc;
}

Rc SqlWriteAll_EndingDays(SqlErrorList& e, const EndingDayNumbers& days) {
  std::array<ByteRow, 8> rows;
  for (std::size_t n = 0; n < rows.size(); ++n) rows[n].value = days[n];
  return write(e, EndingDays, 1, rows);
}

Rc LoadAll_SysInfo_SpecialAtt(SqlErrorList& e, SpecialDaysGrid& grid) {
  std::string all;
  for (int column = 0; const auto& table : SpecialDays)
    Str_AppendTo(all, " UNION ALL ",
                 Fmt("SELECT %d,`DayNumber`,`AttCode` FROM %s", column++, SqlName(table.name()).c_str()));
  SpecialDaysGrid read{};
  const Rc rc = SpecialDays[0].connection().rows(e, all, {}, [&](std::span<const Value> row) {
    if (const std::int64_t day = row[1].i; day >= 1 && day <= std::ssize(read))
      read[static_cast<std::size_t>(day - 1)][static_cast<std::size_t>(row[0].i)] = static_cast<std::uint8_t>(row[2].i);
  });
  if (SqlSucceeded(rc)) grid = read;
  return rc;
}

Rc SaveAll_SysInfo_SpecialAtt(SqlErrorList& e, const SpecialDaysGrid& grid) {
  AllOrNothing writing;
  for (std::size_t column = 0; const auto& table : SpecialDays) {
    std::array<ByteRow, 255> days;
    for (std::size_t n = 0; n < days.size(); ++n) days[n].value = grid[n][column];
    const Rc rc = write(e, table, 1, days);
    if (!SqlSucceeded(rc)) return rc;
    ++column;
  }
  return writing.commit(e);
}
