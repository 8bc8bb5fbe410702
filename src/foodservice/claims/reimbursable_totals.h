#pragma once
// Window: the figures of the Reimbursables report: what was sold in a pricing group, and what the state and the federal
// program pay for it.
#include <array>
#include <optional>
#include <vector>

#include "foodservice/reports/report_options.h"

namespace foodservice {

struct Sales {
  std::int64_t count = 0;
  std::int64_t individual = 0, state = 0, federal = 0;  // cents
  Sales& operator+=(const Sales&);
};

struct MealCounts {
  std::array<int, 13> grades{};
  std::array<int, 7> kindergarten{};  // grade 0 again, by group: KA to HK, KG
  int adult = 0, other = 0;           // other: the cash accounts
};

struct ReimbursableTotals {
  static constexpr int lastCode = alaCarteCode(LunchTime, AlaCarteItems - 1);
  std::array<Sales, lastCode + 1> byCode{};
  std::array<MealCounts, 2> meals{};  // by MealTime
  std::vector<int> outsideGroup;  // record numbers of students who bought in the group, but are in none of its grades
};

// In cents, truncated; a rate is in 1/10000 dollar.
constexpr std::int64_t reimbursement(std::int64_t meals, std::int64_t rate) { return meals * rate / 100; }

// With a resident status, counts only its students. None: the user has been told.
std::optional<ReimbursableTotals> tallyReimbursables(const LunchReport&, std::optional<int> residentStatus = {});

}  // namespace foodservice
