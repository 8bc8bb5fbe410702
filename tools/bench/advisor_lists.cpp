// The advisor lists of a building, with all columns, from the dialog's OK to the preview.
#include "staff/advisors/advisor_lists.h"

#include "bench.h"
#include "sql/names.h"
#include "staff/numbered_names.h"
#include "staff/teachers_rooms.h"
#include "user.h"

namespace {
void lists() {
  AdvisorListOptions options{.advisors = staff::AllSlots()};
  options.items.fill(true);
  const BenchUser clerk([] { Dlg_Front()->findChild<QPushButton*>("cancel_2")->click(); });
  AdvisorListsReport(options);
}

void readSameRows() {
  for (const TableName* table : {&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther})
    bareLoop("SELECT * FROM " + SqlName(*table));
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"staff: all Advisor Lists", lists, readSameRows, [] { LoadAllTeachersAndRooms(); }});
}
}  // namespace

const BenchCases announced{addCases};
