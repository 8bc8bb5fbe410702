// The high school's reports of period attendance over the whole year, from the command to the preview.
#include "attendance/periods/reports/period_reports.h"

#include "bench.h"
#include "high_school.h"
#include "platform/dialogs.h"
#include "sql/names.h"
#include "user.h"

namespace {
template <auto Command>
void previewWithDefaults() {
  const BenchUser clerk([asked = false]() mutable {
    if (std::exchange(asked, true))
      closePreview();
    else
      qobject_cast<QPushButton*>(Port()->Item(OK))->click();
  });
  Command();
}

void readSameRows() {
  bareStudents();
  bareTables({&names::PeriodAttendance});
  previewOneWord();
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"period attendance: Absent / Tardy Check",
                   inHighSchool<previewWithDefaults<PeriodAbsentTardyCheckCommand>>, inHighSchool<readSameRows>});
}
}  // namespace

const BenchCases announced{addCases};
