#pragma once
// Window: the rows of an account as lists show them, on the screen and on paper.
#include "foodservice/lunch_account.h"
#include "platform/columns.h"

namespace foodservice {
struct AccountLine : LunchRow {
  std::size_t at = 0;        // in LunchAccount::rows()
  std::int64_t balance = 0;  // after it
};
using AccountColumns = std::vector<ListColumn<AccountLine>>;

// Notes tell who is free or reduced: they are left out for users who may not read sensitive data.
std::vector<AccountLine> linesOf(const LunchAccount&);

AccountColumns purchaseColumns(const MealPricesRecord&);  // of a student's or a cash account; they refer to the prices
AccountColumns familyColumns();
AccountColumns statusColumns();  // of status changes alone
}  // namespace foodservice
