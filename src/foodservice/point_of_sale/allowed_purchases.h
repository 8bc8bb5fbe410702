#pragma once
// Window: what a student may buy at the point of sale, and what the cashier reads there.
#include "sql/tables/Sql_MealPrices.h"

bool LoadLunchPOSSettings();  // creates missing tables; call outside a transaction. False: the user knows

// OK saves right away. The items' names are the pricing group's.
void EditAllowedPurchases(int recordNumber, const MealPricesRecord&, int pricingGroup, bool readOnly);
