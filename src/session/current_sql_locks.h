#pragma once
// Window: Current SQL Locks.
void CurrentSqlLocksCommand();  // a window with the tables that are locked, by whom, and since when
