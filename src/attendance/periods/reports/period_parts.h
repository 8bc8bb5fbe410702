#pragma once
// Window: what the reports of period attendance have in common.
#include "attendance/period_lists.h"
#include "attendance/periods/period_day.h"
#include "attendance/periods/reason_texts.h"
#include "attendance/reports/report_parts.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "students/contact_kinds.h"
#include "students/student_values.h"

namespace periods {
using Criterion = PeriodAttendanceCriterion;

std::optional<SchoolCalendar> loadReasonsAndCalendar();  // none: the user has been told

struct DayReasonOptions {
  int day = 1, beginDay = 1, endDay = 1, reason = 0;
  bool operator==(const DayReasonOptions&) const = default;
};
enum class AskFor { Day, Reason, LunchCountDay };
std::optional<DayReasonOptions> DayOrReasonOptionsDialog(AskFor, const SchoolCalendar&);

struct MarkedDay {  // a line of a report
  int recordNumber;
  PeriodAttendanceRow row;
  const StudentSummaryRecord& student() const { return MemoryList[recordNumber]; }
};
inline std::string nameOf(const MarkedDay& day) { return FormatStudentName_LastFirst(day.student()); }
inline std::string numberOf(const MarkedDay& day) { return num(day.student().StudentID); }

// Each is empty for a period without a mark.
std::string markLetters(const PeriodAttendanceRow&, int period, const char* between = "");  // "AE"
std::string markAndReason(const PeriodAttendanceRow&, int period, const char* betweenLetters, const char* beforeReason);
void addPeriodColumns(std::vector<ListColumn<MarkedDay>>&, const char* betweenLetters, const char* beforeReason);

void addReasonLegend(Report&, const Criterion::ReasonFlags& = Criterion::AllReasons);

std::string escaped(std::string_view);  // for HTML
std::string htmlReasonRows(char quote);
void writeHtmlFile(std::string_view defaultName, std::string_view page);
}  // namespace periods
