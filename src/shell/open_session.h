#pragma once
// Window: opening a district: the connection, the year, the building and the user.
#include "sql/connection.h"

// Connects, lets the user choose a building and log in, and reads what every module needs.
// False: nothing is open, and the user has been told why or has cancelled.
bool OpenSession(const SqlConnectionParams& first = {});  // first: the login to try before the saved one
