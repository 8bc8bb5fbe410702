#pragma once
// Window: choosing the database to open.
#include "sql/connection.h"

// One of the databases that were open before; an empty login: another one, which the user will be asked for.
// False: cancelled.
bool SelectDatabaseDialog(SqlConnectionParams&);
