#pragma once
// Window: Update Status from Last EOY: copies from a student's last status line of last year into this year's first.

void UpdateMarssStatusFromLastEoy();
