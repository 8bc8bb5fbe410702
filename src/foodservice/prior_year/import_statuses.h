#pragma once
// Window: gives every student the lunch status from the end of last year, and notes last year's approval.

void ImportFreeReducedFromPriorYear();
