#pragma once
// Window: the login to the database server.
#include <string_view>

#include "sql/connection.h"

// Opens the connection with a saved login (`trySaved`), or asks for one. `save` keeps it for the next start. If a saved
// password fails, the user is told, as the server may be down. False: the user canceled. The login stays in
// connection.login.
bool SqlServerLoginDialog(bool trySaved, bool save, Connection&, std::string_view prompt);
bool SqlConnectAgain(Connection&);  // uses the open database's login; tells the user when it fails
void SqlCloseConnection(Connection&);

// Without a user name, the saved login stays. The password is stored only in the desktop's keyring.
void SavedSqlLogin_MoveToFront(const SqlConnectionParams&);
