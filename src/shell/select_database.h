#pragma once
// Window: choosing the database to open.
#include "sql/connection.h"

// Gives one of the databases opened before. An empty login means another one, which the user will be asked for. False:
// canceled.
bool SelectDatabaseDialog(SqlConnectionParams&);
