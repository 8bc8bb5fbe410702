#pragma once
// Window: the login to the database server.
#include <string_view>

#include "sql/connection.h"

// Opens the connection with a saved login (`trySaved`), else asks for one; `save` keeps it for the next start. A saved
// password that fails is told, as the server may be away.
// False: the user cancelled. The login stays in connection.login.
bool SqlServerLoginDialog(bool trySaved, bool save, Connection&, std::string_view prompt);
bool SqlConnectAgain(Connection&);  // with the login of the open database; a failure is told
void SqlCloseConnection(Connection&);

// Without a user name the saved one stays. The password goes to the desktop's keyring alone.
void SavedSqlLogin_MoveToFront(const SqlConnectionParams&);
