#include "state/minnesota/graduation/imports/second_building_standards.h"

#include <algorithm>
#include <set>

#include "platform/alerts.h"
#include "platform/progress.h"
#include "session/session.h"
#include "sql/other_tables.h"
#include "state/minnesota/graduation/high_standards.h"
#include "state/minnesota/graduation/reported_students.h"
#include "students/records/grad_standards.h"

namespace graduation {
namespace {
using RefNums = std::set<std::uint32_t>;
constexpr int yearRecord = 1;  // older databases keep the graduation standard year among the test results

struct Tables {
  std::vector<StandardsBasicRow> tests;
  HighRows standards;
  std::vector<StandardsNarrativeRec> narratives;
};

std::optional<Tables> readSecondBuilding() {
  const OtherTables there(CurrentSchoolYear, LoggedInBuilding(), SqlSecondConnection);
  SqlErrorList errors;
  const auto isReadOrMissing = [&](Rc rc) {
    return SqlSucceeded(rc) || SqlStateToErrorCode(errors) == SqlCode::NoSuchTable;
  };
  Tables tables;
  if (isReadOrMissing(SqlFetchAll_Standards_Basic(errors, tables.tests)) &&
      isReadOrMissing(SqlFetchAll_Standards_High(errors, tables.standards)) &&
      isReadOrMissing(SqlFetchAll_Standards_Narratives(errors, tables.narratives)))
    return tables;
  WarningBox("Error reading the second building's graduation standards.  Nothing was imported.\n\n" + errors.message);
  return {};
}

void keepOwnStudents(Tables& tables) {
  RefNums own;
  for (const StudentSummaryRecord* student : StudentsWhere([](Student each) { return each.StuRefNum != 0; }))
    own.insert(student->StuRefNum);
  const auto isForeign = [&](const auto& row) { return !own.contains(row.StuRefNum); };
  std::erase_if(tables.tests, isForeign);
  std::erase_if(tables.standards, isForeign);
  std::erase_if(tables.narratives, isForeign);
}

bool importYears(std::span<const StandardsBasicRow> incoming, const GradYears& years, RefNums& updated) {
  for (const StandardsBasicRow& row : incoming) {
    if (row.RecordType != yearRecord || years.year(row.StuRefNum) != 0) continue;
    updated.insert(row.StuRefNum);
    const int year = row.GradeLevel * 256 + row.ProfLevel;
    SqlErrorList errors;
    if (year != 0 && !WrittenOrTold(SqlSetStudentGSY_Standards_Basic(errors, row.StuRefNum, year), errors))
      return false;
  }
  return true;
}

bool importTests(std::span<const StandardsBasicRow> incoming, int recordType, const GradResults& stored,
                 RefNums& updated) {
  const auto keyOf = [](const StandardsBasicRow& row) {
    return std::tuple(row.StuRefNum, row.BasicTest, row.TestDate, row.TestScore);
  };
  std::set<decltype(keyOf({}))> addedKeys;
  std::vector<StandardsBasicRow> added;
  for (const StandardsBasicRow& row : incoming) {
    if (row.RecordType != recordType || std::ranges::count(stored.of(row.StuRefNum, recordType), keyOf(row), keyOf))
      continue;
    updated.insert(row.StuRefNum);
    const bool empty =
        recordType == BstRecord ? row.BasicResult == BasicResult::None : FlagOrBlank(row.BasicTest) == ' ';
    if (!empty && addedKeys.insert(keyOf(row)).second) added.push_back(row);
  }
  SqlErrorList errors;
  return WrittenOrTold(SqlInsert_Standards_Basic(errors, added), errors);
}

bool importStandards(HighSpan incoming, RefNums& updated) {
  const std::optional<HighResults> stored = HighResults::load();
  if (!stored) return false;
  std::unordered_map<std::uint32_t, HighRows> addedOf;
  HighRows added;
  for (const StandardsHighRow& row : incoming) {
    HighRows& own = addedOf[row.StuRefNum];
    if (IsDuplicateHighStandardRow(row, stored->of(row.StuRefNum)) || IsDuplicateHighStandardRow(row, own)) continue;
    updated.insert(row.StuRefNum);
    own.push_back(row);
    added.push_back(row);
  }
  SqlErrorList errors;
  return WrittenOrTold(SqlInsert_Standards_High(errors, added), errors);
}

bool importNarratives(std::span<const StandardsNarrativeRec> incoming, RefNums& updated) {
  auto stored = LoadAllNarratives();
  if (!stored) return false;
  for (const StandardsNarrativeRec& row : incoming) {
    if (row.Narrative.empty() || row.Narrative.str() == (*stored)[row.StuRefNum]) continue;
    updated.insert(row.StuRefNum);
    SqlErrorList errors;
    if (!SqlSucceededOrTold(SqlWriteStudent_Standards_Narratives(errors, row), errors,
                            "There was a problem writing a Student HiStNarr Narrative record."))
      return false;
  }
  return true;
}

int countOf(const RefNums& students) { return static_cast<int>(students.size()); }
}  // namespace

std::optional<UpdatedStudents> ImportStandardsFrom2ndBuilding() {
  Progress progress("Importing Basic Standards...", 4);
  std::optional<Tables> incoming = readSecondBuilding();
  const std::optional<GradResults> stored = incoming ? GradResults::load() : std::nullopt;
  if (!stored) return {};
  keepOwnStudents(*incoming);

  RefNums basic, mca, high, narratives;
  AllOrNothing writing;
  if (!importYears(incoming->tests, *stored, basic) || !importTests(incoming->tests, BstRecord, *stored, basic))
    return {};
  progress.Set(1, "Importing MCA test results...");
  if (!importTests(incoming->tests, McaRecord, *stored, mca)) return {};
  progress.Set(2, "Importing High Standards...");
  if (!importStandards(incoming->standards, high)) return {};
  progress.Set(3, "Importing High Standard Narratives...");
  SqlErrorList errors;
  if (!importNarratives(incoming->narratives, narratives) || !WrittenOrTold(writing.commit(errors), errors)) return {};
  return UpdatedStudents{countOf(basic), countOf(mca), countOf(high), countOf(narratives)};
}
}  // namespace graduation
