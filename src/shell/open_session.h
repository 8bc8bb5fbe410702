#pragma once
// Window: opening a district: the connection, the year, the building and the user.
#include "sql/connection.h"

enum class WithoutLogin { TakeTheLast, Ask };

// Connects, lets the user choose a building and log in, and reads what every module needs.
// False: nothing is open, and the user has been told why or has cancelled. `first` is tried before any other login.
bool OpenSession(const SqlConnectionParams& first = {}, WithoutLogin = WithoutLogin::TakeTheLast);
