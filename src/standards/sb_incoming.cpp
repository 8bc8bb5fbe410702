#include "standards/sb_incoming.h"

#include <algorithm>
#include <map>

#include "session/session.h"
#include "session/student_index.h"
#include "session/terms.h"
#include "sql/tables/Sql_Incoming.h"
#include "standards/sb_results.h"

namespace {
constexpr Seconds1904 Day = 86'400;

SBResult resultOf(const IncomingSBResultRow& row) {
  const bool hasTerm = row.TermNumber >= Term::None && row.TermNumber <= Term::YrTri;
  SBResult result{.key = {.area = row.SubjectAreaID, .standard = row.StandardID, .instance = row.InstanceID},
                  .teacher = row.TeacherName,
                  .comment = row.Comment,
                  .term = hasTerm ? TermShortNames[row.TermNumber] : "",
                  .gradeLevel = row.GradeLevel,
                  .year = row.TwoDigitYear,
                  .date = row.Date - row.Date % Day,
                  .stuRefNum = row.StuRefNum,
                  .calculated = row.IsCalculated,
                  .standard = row.IsStandardResult};
  if (!result.standard) {
    result.key.group = row.BenchmarkGroupID;
    result.key.benchmark = row.BenchmarkID;
  }
  if (result.calculated)
    result.percent = row.ResultPercent;
  else
    result.key.symbol = row.ResultID;
  return result;
}

// How the teacher's rows change one student's results.
struct Posting {
  std::vector<SBResult> kept, removed, added;

  void post(const SBResult& sent) {
    const bool erases = !sent.calculated && sent.key.symbol.empty() && sent.comment.empty();
    if (!erases && std::ranges::find(kept, sent) != kept.end()) return;
    const auto replaced = [&](const SBResult& result) { return SBResult_IsSameEntry(result, sent); };
    std::ranges::copy_if(kept, std::back_inserter(removed), replaced);
    std::erase_if(kept, replaced);
    std::erase_if(added, replaced);
    if (!erases) added.push_back(sent);
  }
};

bool post(SqlErrorList& errors, const SBDefinitions& definitions, std::vector<IncomingSBResultRow> rows,
          std::vector<SBResult>& unknown) {
  // A record number may belong to another student by now: it is used only if a row names no student.
  for (IncomingSBResultRow& row : rows)
    if (const int n = row.StudentRecordNumber; row.StuRefNum == 0 && MemList_IsValidIndex(n) && MemoryList[n].IsInUse)
      row.StuRefNum = StuRefNumOf(n);
  std::erase_if(rows, [](const IncomingSBResultRow& row) { return !row.IsUsed || row.StuRefNum == 0; });
  std::map<std::uint32_t, Posting> postings;
  std::vector<std::uint32_t> students;
  for (const IncomingSBResultRow& row : rows)
    if (postings.try_emplace(row.StuRefNum).second) students.push_back(row.StuRefNum);
  const auto keep = [&](const SBResult& stored) { postings[stored.stuRefNum].kept.push_back(stored); };
  if (!SqlSucceeded(SqlEachResultOfStudents_SB(errors, students, keep))) return false;

  for (const IncomingSBResultRow& row : rows) postings[row.StuRefNum].post(resultOf(row));
  std::vector<SBResult> added;
  for (const auto& [student, posting] : postings) {
    for (const SBResult& removed : posting.removed)
      if (!SqlSucceeded(SqlDeleteOneStudentResult_SB(errors, removed))) return false;
    added.insert(added.end(), posting.added.begin(), posting.added.end());
  }
  for (SBResult& result : added) {
    if (result.key.symbol.empty() || definitions.find(SBKind::ResultDef, result.key)) continue;
    unknown.push_back(result);
    result.key.symbol = "";
  }
  return SqlSucceeded(SqlInsertResults_SB(errors, added));
}
}  // namespace

bool ImportSBResultsFromDropFiles(SqlErrorList& errors, const SBDefinitions& definitions, int teacherNumber,
                                  std::vector<SBResult>& unknown) {
  const IncomingTeacherKey teacher{CurrentSchoolYear, static_cast<std::int16_t>(LoggedInBuilding()),
                                   static_cast<std::int16_t>(teacherNumber)};
  AllOrNothing posting;
  std::vector<IncomingSBResultRow> rows;
  if (!SqlSucceeded(ReadByTeacher_Incoming(errors, teacher, rows)) || rows.empty()) return false;
  return post(errors, definitions, rows, unknown) &&
         SqlSucceeded(SqlDeleteTeacher_Incoming(errors, names::IncomingStandardsAndBenchmarks, teacher, rows.size())) &&
         SqlSucceeded(posting.commit(errors));
}
