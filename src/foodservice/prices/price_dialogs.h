#pragma once
// Window: the prices of meals and of a la carte items, for each pricing group.

void MealPricesDialog();
void AlaCartePricesDialog();
