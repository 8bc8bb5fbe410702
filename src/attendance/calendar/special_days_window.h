#pragma once
// Window: the days on which a grade group of the building has no school, or half a day.

void SpecialDaysWindow();
