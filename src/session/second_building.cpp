#include "session/second_building.h"

#include "session/sql_login.h"

SecondBuilding::SecondBuilding()
    : connected_(SqlServerLoginDialog(false, false, SqlSecondConnection,
                                      "Please login to your second building's SQL Server to continue...")) {}

SecondBuilding::~SecondBuilding() {
  if (connected_) SqlDisconnectFromServer(SqlSecondConnection);
}
