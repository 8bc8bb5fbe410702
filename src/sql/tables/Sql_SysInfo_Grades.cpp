#include "sql/tables/Sql_SysInfo_Grades.h"

#include "sql/tables/named_columns.h"

namespace {
namespace values {
struct Row : GradeValueRow {
  std::int16_t LineNumber = 0;
};
constexpr std::uint16_t thousandths = 603;
constexpr auto columns = Numbered<Row>(
    {COLUMN(LineNumber), COLUMN(Name), col<&Row::Value, Row>(1, "Value", Sql::Float, thousandths), COLUMN(IsCredit),
     COLUMN(IsInGPA), col<&Row::RaisedValue, Row>(1, "RaisedValue", Sql::Float, thousandths),
     col<&Row::LoweredValue, Row>(1, "LoweredValue", Sql::Float, thousandths)});
const Table<Row> T{names::SysInfo_GradeValues, columns, {1}};
}  // namespace values

namespace comments {
struct Row {
  std::int16_t CommentNumber = 0;
  FixedText<32> Comment;
};
constexpr auto columns = Numbered<Row>({COLUMN(CommentNumber), COLUMN(Comment)});
const Table<Row> T{names::SysInfo_Comments, columns, {1}};
}  // namespace comments

namespace format {
using Row = ReportCardFormatOptions;
constexpr auto columns = Numbered<Row>({COLUMN(IsFormattingInitialized), COLUMN(FormHeight), COLUMN(FontSize),
                                        COLUMN(LineSpacing), COLUMN(SplitAttendance), COLUMN(IncludeExcusedTardies)});
const Table<Row> T{names::SysInfo_ReportCardFormattingOptions, columns, {}};
}  // namespace format

namespace headers {
struct Row {
  std::int16_t LineNumber = 0;
  ReportCardHeaderSeries::value_type texts{};
};
constexpr auto columns =
    Numbered<Row>({COLUMN(LineNumber), COLUMN_AS("HeaderSeries01", texts[0]), COLUMN_AS("HeaderSeries02", texts[1]),
                   COLUMN_AS("HeaderSeries03", texts[2]), COLUMN_AS("HeaderSeries04", texts[3]),
                   COLUMN_AS("HeaderSeries05", texts[4]), COLUMN_AS("HeaderSeries06", texts[5]),
                   COLUMN_AS("HeaderSeries07", texts[6]), COLUMN_AS("HeaderSeries08", texts[7]),
                   COLUMN_AS("HeaderSeries09", texts[8]), COLUMN_AS("HeaderSeries10", texts[9]),
                   COLUMN_AS("HeaderSeries11", texts[10]), COLUMN_AS("HeaderSeries12", texts[11]),
                   COLUMN_AS("HeaderSeries13", texts[12]), COLUMN_AS("HeaderSeries14", texts[13])});
const Table<Row> T{names::SysInfo_ReportCardFormattingOptionsHeaderSeries, columns, {1}};
}  // namespace headers

namespace everyone {
using Row = ReportCardMessage;
constexpr auto columns = Numbered<Row>({COLUMN(IsPrintMessage), COLUMN(TheMessage)});
const Table<Row> T{names::ReportCardMessagesForEveryone, columns, {}};
}  // namespace everyone

namespace grades {
struct Row : ReportCardMessage {
  std::int16_t GradeNum = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN(GradeNum), COLUMN(IsPrintMessage), COLUMN(TheMessage)});
const Table<Row> T{names::ReportCardMessagesForAGrade, columns, {1}};
}  // namespace grades

namespace study {
struct Row {
  std::int16_t Grade = 0, Term = 0, DayOfCycle = 0, PeriodOfDay = 0;
  std::uint8_t Room = 0;
};
constexpr auto columns =
    Numbered<Row>({COLUMN(Grade), COLUMN(Term), COLUMN(DayOfCycle), COLUMN(PeriodOfDay), COLUMN(Room)});
const Table<Row> T{names::SysInfo_StudyData, columns, {1, 2, 3, 4}};
}  // namespace study

template <class List>
auto* placeIn(List& list, int n) {  // null: no such place
  return n >= 0 && n < static_cast<int>(list.size()) ? &list[static_cast<std::size_t>(n)] : nullptr;
}

// Reads into a copy, which replaces the caller's data once everything has been read.
template <class Row, class Data, class Put>
Rc load(const Table<Row>& table, SqlErrorList& e, Data& data, const Put& put) {
  Data read = data;
  const Rc rc = table.each(e, {}, [&](const Row& r) { put(read, r); });
  if (SqlSucceeded(rc)) data = read;
  return rc;
}
}  // namespace

Rc LoadFileIntoMem_SysInfo_GradeValues(SqlErrorList& e, GradeValueTable& grades) {
  return load(values::T, e, grades, [](GradeValueTable& read, const values::Row& r) {
    auto* grade = placeIn(read, r.LineNumber);
    if (!grade) return;
    *grade = r;
    grade->Name = (r.Name.str() + "  ").substr(0, 2);
  });
}

Rc SqlWriteAll_SysInfo_GradeValues(SqlErrorList& e, const GradeValueTable& grades) {
  std::vector<values::Row> rows;
  for (const auto& grade : grades) rows.push_back({grade, static_cast<std::int16_t>(rows.size())});
  return values::T.replace(e, {}, rows);
}

Rc SqlLoadAll_SysInfo_Comments(SqlErrorList& e, StudentCommentTexts& texts) {
  return load(comments::T, e, texts, [](StudentCommentTexts& read, const comments::Row& r) {
    if (auto* text = placeIn(read, r.CommentNumber)) *text = r.Comment;
  });
}

Rc SqlWriteAll_SysInfo_Comments(SqlErrorList& e, const StudentCommentTexts& texts) {
  std::vector<comments::Row> rows;
  for (std::int16_t n = 1; n < 100; ++n) rows.push_back({n, texts[static_cast<std::size_t>(n)]});
  return comments::T.replace(e, {}, rows);
}

Rc SqlFetchAll_SysInfo_RCFormatOptions(SqlErrorList& e, ReportCardFormatOptions& options) {
  const Rc rc = format::T.one(e, {}, options);
  return SqlIsNoData(rc) ? Rc{0} : rc;
}
Rc SqlWriteAll_SysInfo_RCFormatOptions(SqlErrorList& e, const ReportCardFormatOptions& options) {
  return format::T.replace(e, {}, std::span(&options, 1));
}

Rc SqlFetchByLineNumber_SysInfo_RCFormatOptionsHeaders(SqlErrorList& e, ReportCardHeaderSeries& lines) {
  return load(headers::T, e, lines, [](ReportCardHeaderSeries& read, const headers::Row& r) {
    if (auto* line = placeIn(read, r.LineNumber - 1)) *line = r.texts;
  });
}

Rc SqlWriteAll_SysInfo_RCFormatOptionsHeaders(SqlErrorList& e, const ReportCardHeaderSeries& lines) {
  std::vector<headers::Row> rows;
  for (const auto& line : lines) rows.push_back({static_cast<std::int16_t>(rows.size() + 1), line});
  return headers::T.replace(e, {}, rows);
}

namespace {
Rc readMessages(SqlErrorList& e, ReportCardMessagesRec& messages, bool lock) {
  ReportCardMessagesRec read = messages;
  Rc rc = everyone::T.one(e, {.lock = lock}, read.forEveryone);
  if (SqlSucceededOrNoData(rc))
    rc = grades::T.each(e, {.lock = lock}, [&](const grades::Row& r) {
      if (auto* message = placeIn(read.forAGrade, r.GradeNum)) *message = r;
    });
  if (SqlSucceeded(rc)) messages = read;
  return rc;
}
}  // namespace
Rc SqlFetchAll_ReportCardMessages(SqlErrorList& e, ReportCardMessagesRec& messages) {
  return readMessages(e, messages, false);
}
Rc SqlLockAll_ReportCardMessages(SqlErrorList& e, ReportCardMessagesRec& messages) {
  return readMessages(e, messages, true);
}

Rc SqlWriteAll_ReportCardMessages(SqlErrorList& e, const ReportCardMessagesRec& messages) {
  std::vector<grades::Row> rows;
  for (const auto& message : messages.forAGrade) rows.push_back({message, static_cast<std::int16_t>(rows.size())});
  AllOrNothing writing;
  Rc rc = everyone::T.replace(e, {}, std::span(&messages.forEveryone, 1));
  if (SqlSucceeded(rc)) rc = grades::T.replace(e, {}, rows);
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}

Rc SqlLoadAll_SysInfo_StudyData(SqlErrorList& e, StudyHallGrid& grid) {
  StudyHallGrid read{};
  const Rc rc = study::T.each(e, {.where = {"Room>0", {}}}, [&](const study::Row& r) {
    auto* grade = placeIn(read, r.Grade);
    auto* term = grade ? placeIn(*grade, r.Term) : nullptr;
    auto* day = term ? placeIn(*term, r.DayOfCycle) : nullptr;
    if (auto* room = day ? placeIn(*day, r.PeriodOfDay) : nullptr) *room = r.Room;
  });
  if (SqlSucceeded(rc)) grid = read;
  return rc;
}

Rc SqlWriteAll_SysInfo_StudyData(SqlErrorList& e, const StudyHallGrid& grid) {
  std::vector<study::Row> rows;
  for (std::int16_t grade = 0; grade < 13; ++grade)
    for (std::int16_t term = 0; term < 4; ++term)
      for (std::int16_t day = 0; day < 12; ++day)
        for (std::int16_t period = 0; period < 9; ++period)
          if (const auto room = grid[grade][term][day][period]) rows.push_back({grade, term, day, period, room});
  return study::T.replace(e, {}, rows);
}
