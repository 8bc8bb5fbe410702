#pragma once
// A building's two MARSS files: "A" has a record for each grade, and "B" one for each status line.
#include <span>

#include "reports/file_layout.h"
#include "session/school_calendar.h"
#include "state/minnesota/capture/marss_checks.h"

enum class MarssSeason : char { Fall = 'F', EndOfYear = 'E' };

namespace marss {
constexpr unsigned RowsOfFiles = Rows::General | Rows::Contacts | Rows::Marss;

std::string fileName(char kind, MarssSeason);  // "A062501042.F18"
FileWriter schoolFile(MarssSeason, std::span<const GradesInUse>);
FileWriter studentFile(MarssSeason, std::span<const RunStudent>, const SchoolCalendar&);
bool isReported(const MarssStatusLine&);
}  // namespace marss
