#include "session/second_building.h"

#include "session/session.h"
#include "session/sql_login.h"
#include "sql/ensure.h"

SecondBuilding::SecondBuilding()
    : connected_(SqlServerLoginDialog(false, false, SqlSecondConnection,
                                      "Please login to your second building's SQL Server to continue...")) {}

SecondBuilding::SecondBuilding(LastYear)
    : connected_(YearTablesExist(CurrentSchoolYear - 1)
                     ? SqlConnectAgain(SqlSecondConnection)
                     : SqlServerLoginDialog(false, false, SqlSecondConnection,
                                            "Please login to your second building's SQL Server to continue...")) {}

SecondBuilding::~SecondBuilding() {
  if (connected_) SqlDisconnectFromServer(SqlSecondConnection);
}
