#include "foodservice/reports/report_options.h"

#include <algorithm>

#include "foodservice/accounts/account_dialogs.h"
#include "platform/days.h"
#include "session/school_calendar.h"
#include "session/session.h"
#include "session/student_index.h"

const char* const PartOfPricingGroupNote =
    "* Cash account and Adult account data is not included because the grade range specified is not the entire pricing "
    "group.";

namespace {
using Options = LunchReportOptions;
constexpr ItemId firstCheckBox = 1001;

IntRange storedGrades(const MealPricesRecord& prices, int group) {
  if (group >= std::ssize(prices.PricingGroups)) return {0, 12};
  return {prices.PricingGroups[group].FromGrade, prices.PricingGroups[group].ToGrade};
}

void chooseGroup(Options& options, int group, const MealPricesRecord& prices) {
  options.group = group;
  options.fromGrade = storedGrades(prices, group).low;
  options.toGrade = storedGrades(prices, group).high;
}

// The group chosen last, if the open building has students in it; otherwise the one with the most students.
int proposedGroup(const MealPricesRecord& prices) {
  std::array<int, MaxPricingGroups> students{};
  for (const StudentSummaryRecord& student : MemoryList)
    if (IsActiveGradeStudentInBuilding(student))
      ++students[static_cast<std::size_t>(GetPricingGroupIndex(student, prices))];
  const int last = CurrentPricingGroupIndex < std::ssize(prices.PricingGroups) ? CurrentPricingGroupIndex : 0;
  return students[static_cast<std::size_t>(last)]
             ? last
             : static_cast<int>(std::ranges::max_element(students) - students.begin());
}

// Up to today, which may be a Sunday, when nothing is sold. Today if there is none.
Seconds1904 latestSchoolDay() {
  SqlErrorList e;
  const std::optional<SchoolCalendar> calendar = SchoolCalendar::load(e);
  const Seconds1904 now = Date_Now(), day = calendar ? calendar->date(calendar->today()) : 0;
  return Day_Start(day && day < now ? day : now);
}

Field<Options> gradeField(ItemId item, int Options::*grade, const MealPricesRecord& prices) {
  Field<Options> field = Field_Number(item, grade, 0, 12);
  field.take = [=, &prices](Options& options) {
    const IntRange grades = storedGrades(prices, options.group);
    const std::optional<int> typed = FieldText_InRanges(item, {&grades, 1});
    if (typed) options.*grade = *typed;
    return typed.has_value();
  };
  if (prices.PricingGroups.size() > 1) field.refused = "Enter a grade in the pricing group.";
  return field;
}

Field<Options> includeField(int n) {
  return {.item = firstCheckBox + n,
          .show = [n](const Options& options) { DlgItem_SetCheck(firstCheckBox + n, options.include[n]); },
          .take =
              [n](Options& options) {
                options.include[n] = DlgItem_GetCheck(firstCheckBox + n);
                return true;
              }};
}

std::vector<Field<Options>> fieldsOf(const LunchOptionsForm& form, const LunchReport& report) {
  const DateRule rule = form.schoolYearOnly ? lunchDateRule(0) : DateRule{.year = CurrentSchoolYear};
  std::vector<Field<Options>> fields = form.more ? form.more() : std::vector<Field<Options>>();
  fields.push_back(Field_Date(form.start, &Options::start, rule, "", NotInSchoolYearText));
  fields.push_back(Field_Date(form.end, &Options::end, rule, "", NotInSchoolYearText));
  if (form.building) {
    std::vector<std::string> choices{"All"};
    for (const std::int32_t number : report.buildings) choices.push_back(std::to_string(number));
    if (form.offersCashAccounts) choices.emplace_back("Cash Accounts");
    fields.push_back(Field_Choice(form.building, &Options::buildingChoice, choices));
    DlgItem_Show(form.building, report.buildings.size() > 1);
  }
  if (form.group) {
    std::vector<std::string> choices;
    for (const PricingGroup& group : report.prices.PricingGroups) choices.push_back(PricingGroupText(group));
    fields.push_back(Field_Choice(form.group, &Options::group, choices, 0));
    DlgItem_Show(form.group, report.groups() > 1);
  }
  if (form.fromGrade) {
    fields.push_back(gradeField(form.fromGrade, &Options::fromGrade, report.prices));
    fields.push_back(gradeField(form.toGrade, &Options::toGrade, report.prices));
  }
  for (int n = 0; n < form.checkBoxes; ++n) fields.push_back(includeField(n));
  return fields;
}

bool hasDates(const LunchOptionsForm& form, const Options& options) {
  const auto refuse = [](const char* why, ItemId field) {
    DlgItem_Refuse(field, why);
    return false;
  };
  if (!options.start) return refuse("Please fill in a starting date.", form.start);
  if (!options.end) return refuse("Please fill in an ending date.", form.end);
  if (form.schoolYearOnly && options.end < options.start)
    return refuse("The start date is later than the end date.  Please reenter the dates.", form.start);
  return true;
}
}  // namespace

void LunchReportOptions::putInOrder() {
  if (start > end) std::swap(start, end);
  GradeRange::putInOrder();
}

std::optional<LunchReport> LunchReport::begin() {
  LunchReport report;
  if (!ReadMealPrices(report.prices)) return {};
  report.buildings = MemList_DistinctBuildings();
  report.start = latestSchoolDay();
  report.end = Day_End(report.start);
  chooseGroup(report, proposedGroup(report.prices), report.prices);
  return report;
}

IntRange LunchReport::groupGrades() const { return storedGrades(prices, group); }

bool LunchReport::takesBuilding(std::int32_t number) const {
  return allBuildings() || (!cashAccountsOnly() && buildings[buildingChoice - 2] == number);
}

std::string LunchReport::rangeText() const {
  return Fmt("From %s to %s.", Date_ToText(start).c_str(), Date_ToText(end).c_str());
}

std::string LunchReport::gradesText() const { return Fmt("Grades %d to %d", fromGrade, toGrade); }

std::string LunchReport::buildingText() const {
  if (buildings.size() < 2) return "";
  if (allBuildings()) return "All Buildings";
  return cashAccountsOnly() ? "Cash Accounts" : Fmt("Building# %d", buildings[buildingChoice - 2]);
}

bool LunchOptionsDialog(const LunchOptionsForm& form, LunchReport& report) {
  const DlgScope dialog(form.form);
  if (!form.title.empty()) Win_SetTitle(dialog, form.title);
  Options options = report;
  options.end = Day_Start(options.end);
  Fields<Options> fields(fieldsOf(form, report));
  fields.Show(options);
  DlgItem_SelectText(form.start);
  for (;;) {
    if (form.note)
      DlgItem_SetTextNoFocus(form.note,
                             storedGrades(report.prices, options.group) == IntRange{options.fromGrade, options.toGrade}
                                 ? ""
                                 : "* Cash account and Adult account data will not be included if grade range "
                                   "specified is not the entire pricing group.");
    const int groupBefore = options.group;
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (!fields.Accept(hit, options)) continue;
    if (options.group != groupBefore) {
      CurrentPricingGroupIndex = options.group;
      chooseGroup(options, options.group, report.prices);
      fields.Show(options);
    }
    if (hit == OK && hasDates(form, options) && (!form.complete || form.complete(options))) break;
  }
  options.putInOrder();
  options.end = Day_End(options.end);
  static_cast<Options&>(report) = options;
  return MemList_Follow();
}
