#pragma once
// Window: what the food service's reports ask for: dates, a building, a pricing group and its grades.
#include <array>
#include <optional>

#include "foodservice/lunch_account.h"
#include "platform/fields.h"
#include "session/student_index.h"

struct LunchReportOptions : GradeRange {
  Seconds1904 start = 0, end = 0;  // the first second of one day, the last of another
  int buildingChoice = 1;          // 1: all; then the buildings; then the cash accounts
  int group = 0;
  std::array<bool, 6> include{};      // the check boxes from 1001 on
  std::int32_t attendanceFactor = 0;  // for the Claims Edit Check, in 1/100 percent

  void putInOrder();
  bool operator==(const LunchReportOptions&) const = default;
};

// One command's options, and the lists that they are chosen from.
struct LunchReport : LunchReportOptions {
  // Starts with the latest school day, all buildings, the group chosen last. None: the user has been told.
  static std::optional<LunchReport> begin();

  MealPricesRecord prices;
  std::vector<std::int32_t> buildings;  // that have students

  int groups() const { return static_cast<int>(prices.PricingGroups.size()); }
  IntRange groupGrades() const;  // as stored; 0 to 12 if there are no groups
  bool isWholePricingGroupRange() const { return groupGrades() == IntRange{fromGrade, toGrade}; }
  bool inRange(Seconds1904 date) const { return date >= start && date <= end; }
  bool allBuildings() const { return buildingChoice == 1 || buildings.size() < 2; }
  bool cashAccountsOnly() const { return !allBuildings() && buildingChoice == std::ssize(buildings) + 2; }
  bool takesBuilding(std::int32_t number) const;  // its students count
  bool takesCashAccounts() const { return allBuildings() || cashAccountsOnly(); }

  std::string rangeText() const;     // "From 09/01/17 to 09/30/17."
  std::string gradesText() const;    // "Grades 0 to 5"
  std::string buildingText() const;  // "All Buildings", "Cash Accounts", "Building# 5"; with one building empty
};
extern const char* const PartOfPricingGroupNote;  // printed below reports that leave out adults and cash accounts

struct LunchOptionsForm {  // 0: the form has no such item. A form layout hides the labels with their items
  int form;
  ItemId start, end;
  ItemId building = 0, group = 0;  // combo boxes
  ItemId fromGrade = 0, toGrade = 0, note = 0;
  int checkBoxes = 0;
  bool offersCashAccounts = false;
  bool schoolYearOnly = false;  // refuses dates of other years, and a start after the end (otherwise swaps the two)
  std::string_view title = {};  // empty: the form's
  // For the open dialog: additional fields, and a last check at OK, which tells the user why it returns false.
  std::function<std::vector<Field<LunchReportOptions>>()> more = {};
  std::function<bool(LunchReportOptions&)> complete = {};
};
bool LunchOptionsDialog(const LunchOptionsForm&, LunchReport&);  // false: canceled (options unchanged), or failed
