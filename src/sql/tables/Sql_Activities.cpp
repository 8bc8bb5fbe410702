#include "sql/tables/Sql_Activities.h"

#include <algorithm>

#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

namespace {
constexpr auto mainColumns = Numbered<ActivityDef>({COLUMN(ActivityID), COLUMN(ActivityName)});
const Table<ActivityDef> Main{names::Activities_DefsMain, mainColumns, {1}};

struct Tie {
  FixedText<4> ActivityID;
  FixedText<3> CommendationID;
};
constexpr auto tieColumns = Numbered<Tie>({COLUMN(ActivityID), COLUMN(CommendationID)});
const Table<Tie> Ties{names::Activities_DefsRef, tieColumns, {1, 2}};

constexpr auto yearColumns =
    Numbered<ActivityYearDef>({COLUMN(ActivityID), COLUMN(Advisor), COLUMN(SchoolYear, Sql::Integer),
                               COLUMN(PhysicalDate, Sql::Date), COLUMN(ParentPermDate, Sql::Date)});
const Table<ActivityYearDef> Years{names::Activities_YearSpecificDefs, yearColumns, {}};

constexpr auto commendationColumns = Numbered<CommendationDef>({COLUMN(CommendationID), COLUMN(CommendationName)});
const Table<CommendationDef> Commendations{names::Activities_Commendations, commendationColumns, {1}};

// One row per commendation that the student has earned; if there are none, one row.
struct StudentRow : StudentActivityRec {
  FixedText<3> CommendationID;
};
constexpr auto studentColumns = Numbered<StudentRow>({COLUMN(StuRefNum), COLUMN(Year, Sql::UBigInt), COLUMN(ActivityID),
                                                      COLUMN(CommendationID), COLUMN(Grade), COLUMN(Comment)});
const Table<StudentRow> Students{names::Activities_Student, studentColumns, {1, 2, 3, 4}};

Rc tie(SqlErrorList& e, std::span<const ActivityDef> defs) {
  std::vector<Tie> ties;
  Cond old;
  std::string marks;
  for (const ActivityDef& def : defs) {
    for (const auto& id : def.CommendationIDs) ties.push_back({def.ActivityID, id});
    Str_AppendTo(marks, ",", "?");
    old.args.push_back(Arg(def.ActivityID));
  }
  old.text = "ActivityID IN (" + marks + ")";
  return defs.empty() ? Rc{0} : Ties.replace(e, old, ties);
}

Cond roster(std::string_view activity, std::int16_t year) {
  return Cond{"BINARY ActivityID=?", {Arg(activity)}} && Cond{"Year=?", {Arg(year)}};
}

Rc read(SqlErrorList& e, std::vector<StudentActivityRec>& records, const Cond& which) {
  records.clear();
  return Students.each(e, {.where = which, .order = "StuRefNum,Year DESC,ActivityID,BINARY ActivityID,CommendationID"},
                       [&](const StudentRow& r) {
                         const auto same = [&](const StudentActivityRec& last) {
                           return last.StuRefNum == r.StuRefNum && last.Year == r.Year &&
                                  last.ActivityID == r.ActivityID;
                         };
                         if (records.empty() || !same(records.back())) records.push_back(r);
                         if (!r.CommendationID.empty()) records.back().CommendationIDs.push_back(r.CommendationID);
                       });
}

Rc write(SqlErrorList& e, const Cond& old, std::span<const StudentActivityRec> records) {
  std::vector<StudentRow> rows;
  for (const StudentActivityRec& record : records) {
    for (const auto& id : record.CommendationIDs) rows.push_back({record, id});
    if (record.CommendationIDs.empty()) rows.push_back({record, {}});
  }
  return Students.replace(e, old, rows);
}
}  // namespace

Rc SqlFetchAll_Activities_Defs(SqlErrorList& e, std::vector<ActivityDef>& defs) {
  std::vector<ActivityDef> read;
  Rc rc = Main.all(e, {}, read);
  if (SqlSucceeded(rc))
    rc = Ties.each(e, {.order = "ActivityID,CommendationID"}, [&](const Tie& tie) {
      for (ActivityDef& def : read)
        if (Str_CompareNoCase(def.ActivityID, tie.ActivityID) == 0) def.CommendationIDs.push_back(tie.CommendationID);
    });
  if (SqlSucceeded(rc)) defs = std::move(read);
  return rc;
}

Rc SqlWriteAll_Activities_Defs(SqlErrorList& e, std::span<const ActivityDef> defs) {
  AllOrNothing writing;
  Rc rc = Main.replace(e, {}, defs);
  if (SqlSucceeded(rc)) rc = tie(e, defs);
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}

Rc SqlSave_Activities_Defs(SqlErrorList& e, const ActivityDef& def) {
  AllOrNothing writing;
  Rc rc = Main.save(e, def);
  if (SqlSucceeded(rc)) rc = tie(e, {&def, 1});
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}

Rc SqlFetchAll_Activities_YearSpecificDefs(SqlErrorList& e, std::vector<ActivityYearDef>& defs) {
  return Years.all(e, {}, defs);
}
Rc SqlWriteYear_Activities_YearSpecificDefs(SqlErrorList& e, std::int16_t schoolYear,
                                            std::span<const ActivityYearDef> defs) {
  return Years.replace(e, {"SchoolYear=?", {Arg(schoolYear)}}, defs);
}

Rc SqlFetchAll_Activities_Commendations(SqlErrorList& e, std::vector<CommendationDef>& defs) {
  return Commendations.all(e, {}, defs);
}
Rc SqlWriteAll_Activities_Commendations(SqlErrorList& e, std::span<const CommendationDef> defs) {
  return Commendations.replace(e, {}, defs);
}

Rc SqlFetchAll_Activities_Student(SqlErrorList& e, std::vector<StudentActivityRec>& records) {
  return read(e, records, {});
}
Rc SqlFetchByStuRefNum_Activities_Student(SqlErrorList& e, std::vector<StudentActivityRec>& records,
                                          std::uint32_t stuRefNum) {
  return read(e, records, OfStudent(stuRefNum));
}
Rc SqlFetchByActivityIDAndYear_Activities_Student(SqlErrorList& e, std::vector<StudentActivityRec>& records,
                                                  std::string_view activity, std::int16_t year) {
  return read(e, records, roster(activity, year));
}
Rc SqlWriteStudent_Activities_Student(SqlErrorList& e, std::uint32_t stuRefNum,
                                      std::span<const StudentActivityRec> records) {
  return write(e, OfStudent(stuRefNum), records);
}
Rc SqlWriteRoster_Activities_Student(SqlErrorList& e, std::string_view activity, std::int16_t year,
                                     std::span<const StudentActivityRec> records) {
  return write(e, roster(activity, year), records);
}
