#pragma once
// Window: Update Status from Last EOY: what stood in a student's last status line of last year goes into the first one.

void UpdateMarssStatusFromLastEoy();
