#pragma once
// Window: what a student may buy at the point of sale, and what the cashier reads there.
#include "sql/tables/Sql_MealPrices.h"

bool LoadLunchPOSSettings();  // makes the tables where they are missing, outside a transaction. False: told

// OK saves at once, whatever becomes of the caller's transaction. The items' names are those of the pricing group.
void EditAllowedPurchases(int recordNumber, const MealPricesRecord&, int pricingGroup, bool readOnly);
