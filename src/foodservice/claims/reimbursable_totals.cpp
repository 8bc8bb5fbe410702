#include "foodservice/claims/reimbursable_totals.h"

#include "foodservice/claims/sales.h"
#include "session/session.h"
#include "session/student_index.h"

namespace foodservice {
namespace {
bool isLookedAt(const StudentSummaryRecord& student, const LunchReport& report, std::optional<int> residentStatus) {
  return IsActiveGrade98StudentInBuilding(student) &&
         residentStatus.value_or(student.ResidentStatus) == student.ResidentStatus &&
         report.takesBuilding(student.DbBuildingNumber);
}

bool IsStudentInPricingGroup(const StudentSummaryRecord& student, const LunchReport& report) {
  if (student.Grade != AdultGrade) return report.holds(student);
  return GetPricingGroupIndex(student, report.prices) == report.group && report.isWholePricingGroupRange();
}

bool isOutsideGroup(const StudentSummaryRecord& student, const LunchReport& report) {
  const IntRange grades = report.groupGrades();
  return student.Grade != AdultGrade && (student.Grade < grades.low || student.Grade > grades.high);
}

// `student` null: a cash account.
void count(const LunchRow& row, const StudentSummaryRecord* student, ReimbursableTotals& totals) {
  const std::optional<SoldItem> item = soldItem(row.type);
  if (!item) return;
  totals.byCode.at(static_cast<std::size_t>(row.type)) += {.count = 1, .individual = -row.amount};
  if (!isMealServed(row.type)) return;
  MealCounts& meals = totals.meals[item->time];
  if (!student) {
    ++meals.other;
  } else if (row.type == mealCode(item->time, AdultMeal) || (row.type == ProgramLunchCode && row.status == 'A')) {
    ++meals.adult;
  } else {
    const auto grade = static_cast<std::size_t>(GradeCodeK12Value(student->Grade));
    const std::size_t group = student->KindergartenGroup, ungrouped = meals.kindergarten.size() - 1;
    ++meals.grades[grade];
    if (grade == 0) ++meals.kindergarten[group >= 1 && group <= ungrouped ? group - 1 : ungrouped];
  }
}

void ComputeReimbursementAmounts(const LunchReport& report, ReimbursableTotals& totals) {
  for (const MealTime time : {Breakfast, LunchTime})
    for (int slot = 0; slot < MealsWithRole; ++slot) {
      const MealDef& meal =
          report.prices.Meals.at(static_cast<std::size_t>(report.group))[time][static_cast<std::size_t>(slot)];
      Sales& sales = totals.byCode[static_cast<std::size_t>(mealCode(time, slot))];
      sales.state = reimbursement(sales.count, meal.StateCost);
      sales.federal = reimbursement(sales.count, meal.FedCost);
    }
}
}  // namespace

Sales& Sales::operator+=(const Sales& more) {
  count += more.count;
  individual += more.individual;
  state += more.state;
  federal += more.federal;
  return *this;
}

std::optional<ReimbursableTotals> tallyReimbursables(const LunchReport& report, std::optional<int> residentStatus) {
  ReimbursableTotals totals;
  std::vector<bool> outside(MemoryList.size());
  const bool read = forEachSale(report.start, report.end, [&](const LunchRow& row, int recordNumber) {
    if (row.priceGroup != report.group) return;
    if (recordNumber == 0) {
      if (report.takesCashAccounts() && report.isWholePricingGroupRange()) count(row, nullptr, totals);
      return;
    }
    const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(recordNumber)];
    if (!isLookedAt(student, report, residentStatus)) return;
    if (isOutsideGroup(student, report)) outside[static_cast<std::size_t>(recordNumber)] = true;
    if (IsStudentInPricingGroup(student, report)) count(row, &student, totals);
  });
  if (!read) return {};
  for (std::size_t n = 0; n < outside.size(); ++n)
    if (outside[n]) totals.outsideGroup.push_back(static_cast<int>(n));
  ComputeReimbursementAmounts(report, totals);
  return totals;
}

}  // namespace foodservice
