#pragma once
// Window: the choice of a building's last school day, and a day's date next to its number.
#include "platform/fields.h"
#include "session/school_calendar.h"
#include "sql/tables/Sql_SysInfo.h"

constexpr int EarliestEndOfYearDay = 100;

void FillEndOfYearDayCombo(ItemId);  // 0 for no day, and 100 to 255
// `date` shows the day's weekday and date. The calendar must outlive the field.
Field<SchoolDataRecord> Field_EndOfYearDay(ItemId, ItemId date, const SchoolCalendar&);

// "Tue 09/05/17" after the prefix; blank for day 0.
void SetDayNameItemText(int day, ItemId, const SchoolCalendar&, std::string_view prefix = {});
