#pragma once
// The purchases that claims are based on.
#include <functional>

#include "foodservice/lunch_rows.h"

namespace foodservice {

// Calls `sale` for every undeleted purchase between two moments in the open buildings, with the student's record
// number, or 0 for a cash account. `sale` must not use the database. False: the user has been told.
bool forEachSale(Seconds1904 from, Seconds1904 to, const std::function<void(const LunchRow&, int recordNumber)>& sale);

bool isMealServed(int code);  // a breakfast or a lunch of any kind; no milk, nothing a la carte

}  // namespace foodservice
