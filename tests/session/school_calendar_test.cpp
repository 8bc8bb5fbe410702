#include "session/school_calendar.h"

#include <gtest/gtest.h>

#include "support/fixed_clock.h"

namespace {
Seconds1904 on(std::int16_t month, std::int16_t day) { return Date_RecordToSeconds({2017, month, day, 9}); }

// Day 1 is Tuesday, September 5; day 3 has no date; day 4 follows a weekend; day 5 was stored without a date.
SchoolCalendar calendar() {
  DayNames days;
  const auto midnight = [](std::int16_t day) { return Date_RecordToSeconds({2017, 9, day}); };
  days[0] = midnight(5), days[1] = midnight(8), days[3] = midnight(11), days[4] = 0;
  return SchoolCalendar(days);
}
}  // namespace

TEST(SchoolCalendar, DaysOfDates) {
  const SchoolCalendar c = calendar();
  struct {
    Seconds1904 date;
    int after, before, today;
  } const cases[] = {{on(8, 1), 1, 1, 1}, {on(9, 5), 1, 1, 1},  {on(9, 6), 2, 1, 1},  {on(9, 8), 2, 2, 2},
                     {on(9, 9), 4, 2, 2}, {on(9, 11), 4, 4, 4}, {on(12, 24), 0, 0, 4}};
  for (const auto& t : cases) {
    SCOPED_TRACE(Date_ToText(t.date));
    const FixedClock clock(Date_SecondsToRecord(t.date));
    EXPECT_EQ(c.onOrAfter(t.date), t.after);
    EXPECT_EQ(c.onOrBefore(t.date), t.before);
    EXPECT_EQ(c.today(), t.today);
  }
}

TEST(SchoolCalendar, TodayIsFoundBehindADayThatWasPutOff) {
  const FixedClock clock({2017, 9, 7, 9});
  DayNames days;
  for (std::size_t day = 0; const std::int16_t date : {5, 30, 7}) days[day++] = Date_RecordToSeconds({2017, 9, date});
  EXPECT_EQ(SchoolCalendar(days).today(), 3);
}

TEST(SchoolCalendar, Texts) {
  const FixedClock clock({2017, 12, 24});  // a Sunday
  const SchoolCalendar c = calendar();
  EXPECT_EQ(c.text(1, 3), "Tue 09/05/17");
  EXPECT_EQ(c.text(4, 20), "Monday 09/11/17");
  EXPECT_EQ(c.text(4, 0), " 09/11/17");
  EXPECT_EQ(c.text(3, 3), "Sun   /  /  ");
  EXPECT_EQ(c.text(5, 3), "Sun 00/00/00");
  EXPECT_EQ(c.shown(5, 3), "No date yet");
  EXPECT_EQ(c.text(0, 3), "??");
  EXPECT_EQ(c.text(256, 3), "??");
}
