#pragma once
// Window: the size of every section by class period, and a chart of how each grade is spread over the day.

void LoadPrintCommand();
