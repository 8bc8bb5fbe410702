// The discipline reports of a building's year, from the dialog's OK to the preview.
#include "bench.h"
#include "discipline/reports/discipline_query.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "user.h"

namespace {
DisciplineCodeTables codes() { return ReadViolationsAndConsequences().value(); }
void closePreview() { Dlg_Front()->findChild<QPushButton*>("cancel_2")->click(); }

void query() {
  const BenchUser clerk(closePreview);
  discipline::PrintDisciplineQuery({.threshold = 1}, codes());
}

void summary() {
  const BenchUser clerk(closePreview);
  discipline::PrintDisciplineSummary({}, codes());
}

void readSameRows() {
  for (const TableName* table : {&names::Violations, &names::Consequences, &names::Discipline})
    bareLoop("SELECT * FROM " + SqlName(*table));
}

void students() {
  if (MemoryList.size() < 2) RefreshMemoryList();
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"discipline: Discipline Query", query, readSameRows, students});
  cases.push_back({"discipline: Discipline Summary", summary, readSameRows, students});
}
}  // namespace

const BenchCases announced{addCases};
