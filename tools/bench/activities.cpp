// The rosters of all activities as eligibility lists, from the dialog's OK to the preview.
#include "activities/reports/eligibility_lists.h"
#include "bench.h"
#include "session/student_index.h"
#include "user.h"

namespace {
void closePreview() { Dlg_Front()->findChild<QPushButton*>("cancel_2")->click(); }

void rosters() {
  const BenchUser clerk(closePreview);
  const ActivityDefs definitions = ActivityDefs::load().value();
  PrintEligibilityLists(definitions, definitions.active(), 1);
}

void readRosters() {
  bareLoop("SELECT * FROM " + SqlName(names::Activities_Student));
  bareLoop("SELECT * FROM " + SqlName(names::Students));
  bareLoop("SELECT StuRefNum,DayNumber,AttendanceValue FROM " + SqlName(names::Attendance) +
           " WHERE AttendanceValue<>0");
}

void students() {
  if (MemoryList.size() < 2) RefreshMemoryList();
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"activities: all rosters as Eligibility Lists", rosters, readRosters, students});
}
}  // namespace

const BenchCases announced{addCases};
