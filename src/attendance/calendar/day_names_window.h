#pragma once
// Window: the school calendar: a date for every school day.

void DayNamesCommand();
