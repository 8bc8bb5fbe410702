#pragma once
// Window: prints Eligibility Notification Letters, one parent at a time, and gives the children their new status.

void EligibilityLetterDialog();
