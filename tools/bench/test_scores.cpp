// The Test Scores Query, from the dialog's OK to the preview.
#include "bench.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "testscores/query/query_report.h"
#include "user.h"

namespace {
void query() {
  const BenchUser clerk([] { Dlg_Front()->findChild<QPushButton*>("cancel_2")->click(); });
  const char* test = StateSelector == Minnesota ? "80100201" : "03300201";  // those of the sample
  testscores::PreviewScoresQuery(
      {.test = test, .endDate = Date_Now(), .includeSummary = true, .includeStudentList = true}, {});
}

void readSameRows() {
  using namespace names;
  for (const TableName* table : {&TestScores, &Students, &StuContactRef, &StuContactRefOther, &Contacts, &StudentLunch})
    bareLoop("SELECT * FROM " + SqlName(*table));
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"test scores: Test Scores Query", query, readSameRows, [] { RefreshMemoryList(); }});
}
}  // namespace

const BenchCases announced{addCases};
