#pragma once
// For the start of a session: databases made by other programs lack the period attendance tables, and the district's
// own copies of its buildings' tables.

// Creates them. SqlEnsureTableExists remembers the tables that exist until SqlForgetTables.
void SqlCompleteTables();
void SqlForgetTables();
