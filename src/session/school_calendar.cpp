#include "session/school_calendar.h"

#include "platform/alerts.h"
#include "platform/days.h"
#include "platform/text.h"
#include "session/weekday_names.h"

std::optional<SchoolCalendar> SchoolCalendar::load(SqlErrorList& e) {
  DayNames days;
  if (!SqlSucceeded(SqlFetchAll_DayNames(e, days))) return {};
  return SchoolCalendar(days);
}

std::optional<SchoolCalendar> SchoolCalendar::load() {
  SqlErrorList e;
  const auto calendar = load(e);
  if (!calendar) WarningBox("IO Error. Error reading day names.");
  return calendar;
}

Seconds1904 SchoolCalendar::date(int day) const {
  return day < 1 || day > SchoolDayCount ? 0 : days_[static_cast<std::size_t>(day - 1)].value_or(0);
}

std::string SchoolCalendar::text(int day, int weekdayLetters) const {
  if (day < 1 || day > SchoolDayCount) return "??";
  const bool typed = days_[static_cast<std::size_t>(day - 1)].has_value();
  const Seconds1904 on = date(day);
  const DateTimeFields d = on ? Date_SecondsToRecord(on) : DateTimeFields{};
  const std::string weekday = WeekdayNames[Date_DayOfWeek(d.month, d.day, d.year)];
  return weekday.substr(0, static_cast<std::size_t>(weekdayLetters)) + " " +
         (on      ? Date_ToText(on)
          : typed ? "00/00/00"
                  : "  /  /  ");
}

std::string SchoolCalendar::shown(int day, int weekdayLetters) const {
  return day >= 1 && day <= SchoolDayCount && date(day) == 0 ? "No date yet" : text(day, weekdayLetters);
}

int SchoolCalendar::onOrAfter(Seconds1904 when) const {
  for (int day = 1; day <= SchoolDayCount; ++day)
    if (date(day) && date(day) >= Day_Start(when)) return day;
  return 0;
}

int SchoolCalendar::onOrBefore(Seconds1904 when) const {
  const int next = onOrAfter(when);
  if (next == 0 || date(next) == Day_Start(when)) return next;
  for (int day = next - 1; day >= 1; --day)
    if (date(day)) return day;
  return next;
}

int SchoolCalendar::today() const {
  const Seconds1904 now = Date_Today();
  for (int day = 1; day <= SchoolDayCount; ++day)  // an earlier day may have been postponed until after today
    if (date(day) == now) return day;
  if (const int day = onOrBefore(now)) return date(day) <= now ? day : 1;
  for (int day = SchoolDayCount; day >= 1; --day)
    if (date(day)) return day;
  return 1;
}

bool FormatSchoolDay(std::string& text, int day, int weekdayLetters) {
  SqlErrorList e;
  const auto calendar = SchoolCalendar::load(e);
  if (calendar)
    text = calendar->text(day, weekdayLetters);
  else
    WarningBox("IO Error. Error reading day name.");
  return calendar.has_value();
}

int GetTodaysDayNumber() {
  const auto calendar = SchoolCalendar::load();
  return calendar ? calendar->today() : 1;
}
