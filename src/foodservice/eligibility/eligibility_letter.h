#pragma once
// Window: prints Eligibility Notification Letters, one parent after the other, and gives the children their new status.

void EligibilityLetterDialog();
