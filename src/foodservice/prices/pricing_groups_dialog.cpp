#include "foodservice/prices/pricing_groups_dialog.h"

#include <algorithm>

#include "foodservice/lunch_account.h"
#include "foodservice/prices/edited_prices.h"
#include "platform/fields.h"
#include "session/student_index.h"

namespace foodservice {
namespace {
constexpr int form = 333;
constexpr ItemId countChoice = 2701, firstGradeField = 1101, firstToLabel = 2502, readOnlyMark = 2702;
constexpr IntRange grades{0, 12};

struct Groups {
  int count = 1;
  std::array<IntRange, MaxPricingGroups> ranges{};
  bool operator==(const Groups&) const = default;

  std::ptrdiff_t holding(int grade) const {
    return std::count_if(ranges.begin(), ranges.begin() + count, [&](const IntRange& r) {
      return InRanges({&r, 1}, grade);
    });
  }
};

Field<Groups> gradeField(ItemId item, int group, int IntRange::*end) {
  return {
      .item = item,
      .show = [=](const Groups& groups) { DlgItem_SetTextNoFocus(item, std::to_string(groups.ranges[group].*end)); },
      .take =
          [=](Groups& groups) {
            const std::optional<int> grade = FieldText_InRanges(item, {&grades, 1});
            if (grade) groups.ranges[group].*end = *grade;
            return grade.has_value();
          },
      .refused = "Must be grade level between 0 and 12.",
      .typed = true,
      .shown = [=](const Groups& groups) { return group < groups.count; }};
}

std::vector<Field<Groups>> fieldTable() {
  std::vector<Field<Groups>> fields{Field_Choice(countChoice, &Groups::count, {"1", "2", "3", "4", "5", "6"})};
  for (int group = 0; group < MaxPricingGroups; ++group) {
    fields.push_back(gradeField(firstGradeField + 2 * group, group, &IntRange::low));
    fields.push_back(gradeField(firstGradeField + 2 * group + 1, group, &IntRange::high));
  }
  return fields;
}

Groups groupsOf(const MealPricesRecord& prices) {
  Groups groups{std::max(static_cast<int>(prices.PricingGroups.size()), 1)};
  for (std::size_t n = 0; n < prices.PricingGroups.size(); ++n)
    groups.ranges[n] = {prices.PricingGroups[n].FromGrade, prices.PricingGroups[n].ToGrade};
  return groups;
}

// A group that shares no grade with its old range starts with the prices that its first grade had.
void setGroups(const Groups& groups, MealPricesRecord& prices) {
  const MealPricesRecord before = prices;
  prices.PricingGroups.resize(groups.count);
  for (int n = 0; n < groups.count; ++n) {
    const IntRange range = groups.ranges[n];
    prices.PricingGroups[n].FromGrade = range.low;
    prices.PricingGroups[n].ToGrade = range.high;
    const bool sharesGrades = n < std::ssize(before.PricingGroups) && before.PricingGroups[n].FromGrade <= range.high &&
                              range.low <= before.PricingGroups[n].ToGrade;
    const int source = sharesGrades ? n : PricingGroupOfGrade(range.low, before);
    prices.Meals[n] = before.Meals[source];
    prices.AlaCarte[n] = before.AlaCarte[source];
  }
}

Then checkAndSave(Fields<Groups>& fields, Groups& groups, EditedPrices& prices) {
  for (int grade = grades.low; grade <= grades.high; ++grade)
    if (groups.holding(grade) > 1) {
      WarningBox("There is an overlap in the grade ranges.");
      return Then::Stay;
    }
  const auto leftOut = [&](const StudentSummaryRecord& student) {
    return IsActiveGradeStudentInBuilding(student) && !groups.holding(student.Grade);
  };
  if (std::ranges::any_of(MemoryList, leftOut)) {
    const Answer answer =
        Alert_Question(Alert::YesNoCancel, {"Some grade levels for the students in this database are not accounted for "
                                            "in the grade ranges of the pricing groups."});
    if (answer != Answer::Yes) return answer == Answer::No ? Then::Stay : Then::Close;
  }
  prices.revert();
  setGroups(groups, prices.now);
  if (prices.save() != EditedPrices::Saved::Failed) return Then::Close;
  if (!prices.changed()) fields.Replace(groups = groupsOf(prices.now));  // another user's groups
  return Then::Stay;
}

void edit(EditedPrices& prices) {
  const DlgScope dialog(form);
  prices.showAccess(readOnlyMark);
  Groups groups = groupsOf(prices.now);
  Fields<Groups> fields(fieldTable());
  fields.Show(groups);
  DlgItem_SelectText(firstGradeField);
  for (;;) {
    for (int group = 0; group < MaxPricingGroups; ++group) DlgItem_Show(firstToLabel + 2 * group, group < groups.count);
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return;
    if (!fields.Accept(hit, groups)) continue;
    if (hit == countChoice) {
      std::fill(groups.ranges.begin() + groups.count, groups.ranges.end(), IntRange{});
      fields.Show(groups);
    }
    if (fields.changed && !prices.take()) fields.Replace(groups = groupsOf(prices.now));
    if (hit == OK && (!fields.changed || checkAndSave(fields, groups, prices) == Then::Close)) return;
  }
}
}  // namespace
}  // namespace foodservice

void PricingGroupsDialog() {
  foodservice::EditedPrices prices;
  if (OpenFoodService() && prices.openToChange()) foodservice::edit(prices);
  CurrentPricingGroupIndex = 0;
}
