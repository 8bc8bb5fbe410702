#pragma once
// Window: the ranges of grades that have prices of their own.

void PricingGroupsDialog();
