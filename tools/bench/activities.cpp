// The rosters of all activities as eligibility lists, from the dialog's OK to the preview.
#include "activities/reports/eligibility_lists.h"
#include "bench.h"
#include "high_school.h"
#include "user.h"

namespace {

void rosters() {
  const BenchUser clerk(closePreview);
  const ActivityDefs definitions = ActivityDefs::load().value();
  PrintEligibilityLists(definitions, definitions.active(), 1);
}

void readRosters() {
  bareTables({&names::Activities_Student, &names::Students});
  bareLoop("SELECT StuRefNum,DayNumber,AttendanceValue FROM " + SqlName(names::Attendance) +
           " WHERE AttendanceValue<>0");
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"activities: all rosters as Eligibility Lists", inHighSchool<rosters>, inHighSchool<readRosters>});
}
}  // namespace

const BenchCases announced{addCases};
