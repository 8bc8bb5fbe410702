// The advisor lists of the high school, with all columns, from the dialog's OK to the preview.
#include "staff/advisors/advisor_lists.h"

#include "bench.h"
#include "high_school.h"
#include "sql/names.h"
#include "staff/numbered_names.h"
#include "staff/teachers_rooms.h"
#include "user.h"

namespace {
void lists() {
  AdvisorListOptions options{.advisors = staff::AllSlots()};
  options.items.fill(true);
  const BenchUser clerk(closePreview);
  if (LoadAllTeachersAndRooms()) AdvisorListsReport(options);
}

void readSameRows() {
  bareTables({&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther});
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"staff: all Advisor Lists", inHighSchool<lists>, inHighSchool<readSameRows>});
}
}  // namespace

const BenchCases announced{addCases};
