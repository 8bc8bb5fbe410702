#pragma once
// At the opening of a session: databases that other programs have made lack the period attendance, and the district's
// own copies of its buildings' tables.

// Makes them. SqlEnsureTableExists remembers the tables that are there until SqlForgetTables.
void SqlCompleteTables();
void SqlForgetTables();
