// The discipline reports of the high school's year, from the dialog's OK to the preview.
#include "bench.h"
#include "discipline/reports/discipline_query.h"
#include "high_school.h"
#include "sql/names.h"
#include "user.h"

namespace {
DisciplineCodeTables codes() { return ReadViolationsAndConsequences().value(); }

void query() {
  const BenchUser clerk(closePreview);
  discipline::PrintDisciplineQuery({.threshold = 1}, codes());
}

void summary() {
  const BenchUser clerk(closePreview);
  discipline::PrintDisciplineSummary({}, codes());
}

void readAndShow() {
  bareStudents();
  bareTables({&names::Violations, &names::Consequences, &names::Discipline});
  previewOneWord();
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"discipline: Discipline Query", inHighSchool<query>, inHighSchool<readAndShow>});
  cases.push_back({"discipline: Discipline Summary", inHighSchool<summary>, inHighSchool<readAndShow>});
}
}  // namespace

const BenchCases announced{addCases};
