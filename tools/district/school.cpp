// What a school's office sets up before the year begins: calendar, staff, rooms, reasons and cutoffs.
#include <algorithm>
#include <set>

#include "sample.h"
#include "sql/names.h"
#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/Sql_SysInfo.h"

namespace {
// School days from the Tuesday after Labor Day, without the usual holidays.
DayNames calendar(int year) {
  const auto date = [](int y, int month, int day) {
    return Date_RecordToSeconds(
        {static_cast<std::int16_t>(y), static_cast<std::int16_t>(month), static_cast<std::int16_t>(day)});
  };
  constexpr Seconds1904 day = 86'400;
  const auto nth = [&](int y, int month, int weekday, int n) {  // the n-th such weekday of the month; 1: Sunday
    Seconds1904 t = date(y, month, 1);
    while (Date_SecondsToRecord(t).weekday != weekday) t += day;
    return t + static_cast<Seconds1904>(n - 1) * 7 * day;
  };
  std::set<Seconds1904> free;
  const auto off = [&](Seconds1904 from, int days) {
    for (int n = 0; n < days; ++n) free.insert(from + static_cast<Seconds1904>(n) * day);
  };
  off(nth(year, 10, 5, 3), 2);               // teachers' convention
  off(nth(year, 11, 5, 4), 2);               // Thanksgiving
  off(date(year, 12, 23), 10);               // winter break
  off(nth(year + 1, 1, 2, 3), 1);            // Martin Luther King Day
  off(nth(year + 1, 2, 2, 3), 1);            // Presidents' Day
  off(nth(year + 1, 3, 2, 4), 5);            // spring break
  off(nth(year + 1, 6, 2, 1) - 7 * day, 1);  // Memorial Day
  DayNames days{};
  Seconds1904 t = nth(year, 9, 2, 1) + day;
  for (int n = 0; n < 175; t += day) {
    const int weekday = Date_SecondsToRecord(t).weekday;
    if (weekday != 1 && weekday != 7 && !free.contains(t)) days[static_cast<std::size_t>(n++)] = t;
  }
  return days;
}

TeacherRoomTables staffOf(Sample& sample, const School& school) {
  TeacherRoomTables t;
  double students = 0;
  for (int grade = school.lowest; grade <= school.highest; ++grade)
    students += sample.order.students / 13.0 /
                static_cast<double>(std::ranges::count_if(
                    sample.schools, [grade](const School& s) { return grade >= s.lowest && grade <= s.highest; }));
  const int teachers = std::clamp(static_cast<int>(students / 13), 8, 80);
  std::set<std::string> names;
  for (std::size_t n = 1; n <= static_cast<std::size_t>(teachers);) {
    const char sex = sample.random.percent(68) ? 'F' : 'M';
    const std::string last(Sample_LastName(sample.random)), first(Sample_FirstName(sample.random, sex, 1975));
    const std::string shown = last.substr(0, 12) + ", " + first[0];
    if (!names.insert(shown).second) continue;
    t.TeacherNames[n] = shown;
    t.TeacherDemographics[n] = {first,
                                last,
                                Fmt("%d", 300'000 + school.number * 1000 + static_cast<int>(n)),
                                static_cast<std::uint32_t>(school.number * 1000 + static_cast<int>(n)),
                                0,
                                0,
                                0};
    const std::string user = Str_RemoveBlanks(first[0] + last.substr(0, 12));
    t.TeacherLogins[n].Username = user;
    t.TeacherEmails[n] = user + "@school.example";
    ++n;
  }
  for (std::uint32_t free = teachers + 1; free < t.TeacherDemographics.size(); ++free)
    t.TeacherDemographics[free].TeacherID = free;  // as Teachers and Rooms would set them
  static constexpr const char* special[] = {"Gym", "Library", "Music", "Art", "Cafeteria", "Computer Lab"};
  const std::size_t rooms = std::size(special) + static_cast<std::size_t>(teachers);  // one for each of them
  for (std::size_t n = 1; n <= rooms; ++n)
    t.RoomNames[n] = n <= std::size(special) ? std::string(special[n - 1]) : Fmt("%d", 100 + static_cast<int>(n) - 6);
  return t;
}

ReasonsAndCutoffs reasonsAndCutoffs() {
  ReasonsAndCutoffs r;
  static constexpr const char* texts[] = {"Illness",  "Medical Appt", "Dental Appt",     "Family Trip",
                                          "Funeral",  "Field Trip",   "School Activity", "Religious",
                                          "Bus Late", "Overslept",    "Suspended",       "Unknown"};
  for (std::size_t n = 0; n < std::size(texts); ++n) {
    r.ReasonTexts[n + 1] = texts[n];
    r.ReasonValidFlags[n + 1] = n != 5 && n != 6;
  }
  r.ReasonTexts[0] = "None Given";  // what a mark has until somebody picks a reason
  r.ReasonValidFlags[0] = true;
  r.AttendanceCutoffs.fill({2, 5});
  return r;
}

// What the state wants to know about each grade.
SchoolDataRecord schoolData(const Sample& sample, const School& school) {
  SchoolDataRecord data;
  if (sample.order.state != Minnesota) return data;  // other states use these numbers for other things
  const auto days = static_cast<std::int16_t>(sample.days.size());
  data.YearCapture = static_cast<std::uint8_t>(days);
  for (std::size_t line = 0; line < 19; ++line) {
    const int grade = std::max(0, static_cast<int>(line) - 6);
    if (grade < school.lowest || grade > school.highest) continue;
    data.Lines[line].SchoolGradeData03 = days;
    data.Lines[line].SchoolGradeData04 = 6;    // days of teachers' workshops
    data.Lines[line].SchoolGradeData05 = 390;  // minutes of a day
    const auto teaches = [grade](const School& other) { return grade >= other.lowest && grade <= other.highest; };
    const auto first = std::ranges::find_if(sample.schools, teaches);  // for the district's own data
    const School& taughtAt = school.number || first == sample.schools.end() ? school : *first;
    data.Lines[line].BuildingNumber = static_cast<std::int16_t>(Num_FromText(taughtAt.stateNumber));
    if (line < 7) data.Lines[line].KindergartenIndicator = 'A';
  }
  return data;
}
}  // namespace

std::vector<int> Sample_StudentsOf(const Sample& sample, const School& school) {
  std::vector<int> students;
  for (int n = 1; n < static_cast<int>(sample.students.size()); ++n)
    if (sample.students[static_cast<std::size_t>(n)].DbBuildingNumber == school.number) students.push_back(n);
  return students;
}

std::vector<std::string> Sample_TeachersOf(Sample& sample, const School& school) {
  RegisterSysInfoTables(school.number, sample.order.year);
  TeacherRoomTables staff;
  SqlLoadAll_SysInfo_Teachers(sample.errors, staff, 0);
  std::vector<std::string> names;
  for (const TeacherDemographic& teacher : staff.TeacherDemographics)
    if (!teacher.LastName.empty()) names.push_back(teacher.FirstName.str() + " " + teacher.LastName.str());
  return names;
}

Seconds1904 Sample_Time(Sample& sample, int day, int fromHour, int toHour) {
  return sample.days[static_cast<std::size_t>(day)] +
         static_cast<Seconds1904>(sample.random.from(fromHour * 60, toHour * 60 - 1)) * 60;
}

static bool addSchool(Sample& sample) {
  SqlErrorList& e = sample.errors;
  const DayNames days = calendar(sample.order.year);
  if (!SqlSucceeded(SqlWriteAll_DayNames(e, days))) return false;
  for (const auto& day : days)
    if (day) sample.days.push_back(*day);
  std::vector<School> all = sample.schools;
  all.insert(all.begin(), School{0, sample.place.district, "", 0, 12});
  for (const School& school : all) {
    RegisterSysInfoTables(school.number, sample.order.year);
    RegisterBuildingTables(school.number, sample.order.year);
    AdminInfoRow settings;
    settings.IsSecurityDisabled = true;  // the sample opens without a login
    const DaysCycle cycle{1, {"1"}};
    const TeacherRoomTables staff = school.number ? staffOf(sample, school) : TeacherRoomTables{};
    const ReasonsAndCutoffs reasons = reasonsAndCutoffs();
    if (!SqlSucceeded(SqlWriteAll_SysInfo_AdminInfo(e, settings)) ||
        !SqlSucceeded(SqlWriteAll_SysInfo_DaysCycle(e, cycle)) ||
        !SqlSucceeded(SqlWriteAll_SysInfo_Teachers(e, staff)) || !SqlSucceeded(SqlWriteAll_SysInfo_Rooms(e, staff)) ||
        !SqlSucceeded(SqlWriteAll_SysInfo_Reasons(e, reasons)) ||
        !SqlSucceeded(SqlWriteAll_SysInfo_Cutoffs(e, reasons)) ||
        !SqlSucceeded(SqlWriteAll_SysInfo_SchoolData(e, schoolData(sample, school))) ||
        !SqlSucceeded(SqlWriteAll_EndingDays(e, {29, 44, 58, 87, 117, 131, 146, 175})))
      return false;
  }
  return true;
}

const SampleStep step{"school", {}, addSchool};
