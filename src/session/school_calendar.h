#pragma once
// The dates of the school days 1 to 255, read once for a whole command.
#include <optional>
#include <string>

#include "platform/dates.h"
#include "sql/tables/Sql_Attendance.h"

class SchoolCalendar {
 public:
  explicit SchoolCalendar(const DayNames& days) : days_(days) {}
  static std::optional<SchoolCalendar> load(SqlErrorList&);
  static std::optional<SchoolCalendar> load();  // none: the user has been told

  Seconds1904 date(int day) const;                       // 0: no such day, or it has no date
  std::string text(int day, int weekdayLetters) const;   // "Tue 09/05/17"; "??": no such day
  std::string shown(int day, int weekdayLetters) const;  // as shown next to a field
  // 0: none. After the last day, onOrBefore gives none. Before the first day, it gives the first.
  int onOrAfter(Seconds1904) const, onOrBefore(Seconds1904) const;
  int today() const;  // or the last school day before today; 1 before the first
  // Windows for a day's absences close themselves once the date has changed. Otherwise a window left open overnight
  // would enter the new day's absences on yesterday.
  bool isOfToday() const { return readOn_ == Date_Today(); }

 private:
  DayNames days_;
  Seconds1904 readOn_ = Date_Today();
};

// One day's text. Reads the database just for that. False: the user has been told.
bool FormatSchoolDay(std::string& text, int day, int weekdayLetters = 3);
int GetTodaysDayNumber();  // 1 when the calendar can't be read, and the user has been told
