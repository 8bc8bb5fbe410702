#pragma once
// Window: the rows of an account as lists show them, on the screen and on paper.
#include "foodservice/lunch_account.h"
#include "platform/columns.h"

namespace foodservice {
struct AccountLine : LunchRow {
  std::size_t at = 0;        // index in LunchAccount::rows()
  std::int64_t balance = 0;  // after this row
};
using AccountColumns = std::vector<ListColumn<AccountLine>>;

// Leaves out notes for users who may not read sensitive data: notes tell who is free or reduced.
std::vector<AccountLine> linesOf(const LunchAccount&);

AccountColumns purchaseColumns(const MealPricesRecord&);  // for a student's or a cash account; they refer to the prices
AccountColumns familyColumns();
AccountColumns statusColumns();  // only status changes
}  // namespace foodservice
