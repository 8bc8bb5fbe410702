#pragma once
// W
void CurrentSqlLocksCommand();  // a window with the tables that are locked, by whom, and since when
