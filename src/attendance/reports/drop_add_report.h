#pragma once
// Window: the year's entries and withdrawals, as the students' daily attendance shows them.

void DropAddReport();
