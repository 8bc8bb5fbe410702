// The Test Scores Query, from the dialog's OK to the preview, and the import of 3,000 students with 20 scores each.
#include "bench.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "testscores/import/score_posting.h"
#include "testscores/query/query_report.h"
#include "user.h"
#include "whole_district.h"

namespace {
void query() {
  const BenchUser clerk([] { Dlg_Front()->findChild<QPushButton*>("cancel_2")->click(); });
  const char* test = StateSelector == Minnesota ? "80100201" : "03300201";  // those of the sample
  testscores::PreviewScoresQuery(
      {.test = test, .endDate = Date_Now(), .includeSummary = true, .includeStudentList = true}, {});
}

void readSameRows() {
  using namespace names;
  bareTables({&TestScores, &Students, &StuContactRef, &StuContactRefOther, &Contacts, &StudentLunch});
}

constexpr int studentsInFile = 3000, scoresEach = 20, firstScoreField = 20;
std::string resultFile;  // of the ITBS, dated 5 January 1999
std::vector<std::uint32_t> studentsOfFile;

void forgetLastImport() {
  RefreshMemoryList();
  SqlErrorList errors;
  SqlDefaultConnection.run(errors, "DELETE FROM " + SqlName(names::TestScores) + " WHERE `Date`='1999-01-05'");
}

void makeResultFile() {
  forgetLastImport();
  resultFile.clear();
  studentsOfFile.clear();
  for (const StudentSummaryRecord& student : MemoryList) {
    if (!student.IsInUse || student.Grade == AdultGrade || studentsOfFile.size() == studentsInFile) continue;
    studentsOfFile.push_back(student.StuRefNum);
    resultFile +=
        Fmt("|||||4|01051999|%s|%s||||%d|", student.LastName.c_str(), student.FirstName.c_str(), student.StudentID);
    for (int field = 14; field <= 173; ++field)
      resultFile += field >= firstScoreField && field < firstScoreField + scoresEach ? "42|" : "|";
    resultFile += "\r\n";
  }
}

void importResultFile() {
  using namespace testscores;
  const WholeDistrict open;
  const TestImportContext context{
      .type = TestImportType::Itbs, .matchBirthDate = false, .matchStudentID = true, .options = {true}};
  const BenchUser clerk([] {});
  const Posting posting = PostImportedTestScores(ReadResultFile(resultFile, context).records, context);
  if (posting.createdCount != scoresEach * std::ssize(studentsOfFile)) std::exit(1);
}

void insertSameRows() {
  bareTables({&names::TestScores});
  SqlErrorList errors;
  AllOrNothing inserting;
  std::size_t row = 0;
  SqlDefaultConnection.repeat(
      errors, "INSERT INTO " + SqlName(names::TestScores) + " VALUES (NULL,?,'1999-01-05',1,?,'4',?,0,'',0)", 3,
      [&](std::span<Value> values) {
        if (row == scoresEach * studentsOfFile.size()) return false;
        values[0] = Arg(studentsOfFile[row++ / scoresEach]);
        values[1] = Arg("03200003");
        values[2] = Arg("42");
        return true;
      });
  inserting.commit(errors);
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"test scores: Test Scores Query", query, readSameRows});
  cases.push_back(
      {"test scores: Import Test Scores", importResultFile, insertSameRows, makeResultFile, forgetLastImport});
}
}  // namespace

const BenchCases announced{addCases};
