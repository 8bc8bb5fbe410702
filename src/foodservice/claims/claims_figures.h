#pragma once
// Window: the figures of the Claims Edit Check: the meals served on each day, next to the students who were entitled to
// them.
#include <array>
#include <map>

#include "foodservice/reports/report_options.h"
#include "session/school_calendar.h"

namespace foodservice {

using ByPrice = std::array<int, 3>;  // PaidMeal, ReducedMeal, FreeMeal

struct GradeAttendance {
  int building, level;  // indexes in BuildingTable and GradeLevels
  double attended, schoolDays;
};

struct ClaimsFigures {
  // By MealTime and day. A day when only adults ate, or only second lunches were sold, is included with zeros.
  std::array<std::map<Seconds1904, ByPrice>, 2> served;
  std::map<Seconds1904, ByPrice> eligible;  // on the school days

  double averageDailyAttendance = 0;  // for the group's grades, whichever building was chosen
  bool uniformCalendar = true;
  std::vector<GradeAttendance> grades;
};

int servingDay(const SchoolCalendar&, Seconds1904 date);  // 0: not a school day

// Both dates must be school days. Call LoadSpecialAttAllGrades first. None: the user has been told.
std::optional<ClaimsFigures> tallyClaims(const LunchReport&, const SchoolCalendar&);

}  // namespace foodservice
