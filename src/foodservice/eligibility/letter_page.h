#pragma once
// Window: the letter that tells a household the result of its application for free or reduced-price meals.
#include <optional>
#include <span>
#include <vector>

#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_MealPrices.h"

namespace foodservice {

struct EligibilityLetter {
  enum Decision : std::int16_t { Free = 1, Reduced, IncomeTooHigh, DeniedOtherwise };  // numbered as in the popup

  ContactRecord parent;  // FamRefNum 0: none is chosen
  std::int16_t decision = Free;
  Seconds1904 effectiveDate = 0;
  std::string otherReasons;
  bool breakfastPrices = true, lunchPrices = true;
  std::string hearingName, hearingPhone, hearingStreet, hearingCityLine, eligibilityName, eligibilityPhone;

  char status() const { return decision == Free ? 'F' : decision == Reduced ? 'R' : 'P'; }
  bool listsChildren() const { return status() != 'P' && (breakfastPrices || lunchPrices); }
  bool operator==(const EligibilityLetter&) const = default;
};

// The parent's children in all schools who have the letter's status, highest grade first. None: the user has been told.
std::optional<std::vector<int>> childrenInLetter(const EligibilityLetter&);
void previewEligibilityLetter(const EligibilityLetter&, std::span<const int> children, const MealPricesRecord&);

}  // namespace foodservice
