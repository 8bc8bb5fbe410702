#pragma once
// The figures of the Lunch Summary: what every account held, spent and received between two dates.
#include <map>
#include <tuple>

#include "foodservice/lunch_ledger.h"

namespace foodservice {
struct MealFigures {
  enum { Meals, Milks, AlaCarteCents, OfMealTime };
  std::array<std::int64_t, 2 * OfMealTime> values{};  // those of breakfast, then those of lunch

  bool add(const LunchRow&);  // false: these don't count such a row
  MealFigures& operator+=(const MealFigures&);
  bool any() const;  // any value is above 0
};

struct AccountFigures {
  std::int64_t beginning = 0, cost = 0, payments = 0, transfers = 0, ending = 0;
  MealFigures meals;
  std::string check;    // its number, or "Mult"
  bool active = false;  // something happened between the dates
};

struct SummaryLine {
  AccountKey account;
  std::string lastName, firstName;
  AccountFigures figures;
  const StudentSummaryRecord* student = nullptr;
  bool adult = false, inFamily = false;
};

struct LunchSummary {
  struct Options {
    Seconds1904 start, end;
    bool paymentsOnly;
    int groups;  // pricing groups that exist
  };
  static std::optional<LunchSummary> load(const Options&);  // none: the user has been told

  // In the order of the report: families without a student here, cash accounts, then by name. A block is one account,
  // or a family with its students.
  std::vector<std::vector<SummaryLine>> blocks;
  AccountFigures totals;

  static constexpr std::size_t MostUsers = 20;
  std::vector<std::pair<std::string, std::int64_t>> paymentsByUser;
  bool moreUsers = false;  // than are listed here

  std::map<std::tuple<std::int32_t, int, int>, MealFigures> students;  // by building, pricing group and grade
  std::map<int, MealFigures> adults;                                   // by pricing group
  bool undefinedGroup = false;
};
}  // namespace foodservice
