#pragma once
// The calendar for transcripts and state files, whose dates mean nothing without a first school day.
#include "platform/alerts.h"
#include "session/school_calendar.h"

inline std::optional<SchoolCalendar> LoadReportDayNames() {  // none: the user has been told
  std::optional<SchoolCalendar> calendar = SchoolCalendar::load();
  if (!calendar || calendar->date(1)) return calendar;
  WarningBox("Day #1 is not defined in Day Names.  No report possible.");
  return {};
}
