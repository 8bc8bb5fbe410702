// The daily attendance reports of the whole district and year, from the command to the preview.
#include <cstdlib>

#include "attendance/reports/attendance_totals.h"
#include "attendance/reports/membership_count.h"
#include "attendance/reports/report_by_student.h"
#include "attendance/reports/report_parts.h"
#include "bench.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "user.h"
#include "whole_district.h"

namespace {
using namespace attendance;

template <auto Preview>
void preview() {
  const WholeDistrict open;
  const std::optional<SchoolCalendar> calendar = loadCalendar();
  if (!calendar) std::exit(1);
  AttendanceReportOptions options;
  options.toDay = SchoolDayCount;
  const BenchUser clerk(closePreview);
  Preview(options, *calendar);
}

void readSameRows() {
  bareLoop("SELECT StuRefNum,DayNumber,AttendanceValue FROM " + SqlName(names::Attendance) +
           " WHERE AttendanceValue<>0");
  bareTables({&names::AttCodes, &names::AttLastLocation});
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"attendance: Report by Student", preview<ReportByStudent>, readSameRows});
  cases.push_back({"attendance: Attendance Totals", preview<AttendanceTotalsReport>, readSameRows});
  cases.push_back({"attendance: Membership Count", preview<MembershipCountReport>, readSameRows});
}
}  // namespace

const BenchCases announced{addCases};
