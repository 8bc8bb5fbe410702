#pragma once
// Window: a new lunch status for the children of a contact, after a question for each.
#include "foodservice/meal_prices.h"

// `letter`: F, R or P. False: nobody was asked about, and the user knows why.
bool ChangeContactStudentsLunchStatus(char letter, Seconds1904 effective, const MealPricesRecord&,
                                      std::uint32_t famRefNum);

void DetermineFreeReducedStatus();
