#pragma once
// Window: who was free, reduced, paying or adult on a day, and whose status lacks its record.

void LaunchLunchStatusReport();  // for one pricing group
void Office_StatusReport();      // for all grades
