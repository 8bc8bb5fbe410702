#include "session/second_building.h"

#include "platform/alerts.h"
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
                                            "Please login to your second building's SQL Server to continue...")) {
  const int year = CurrentSchoolYear - 1;
  if (!connected_ || YearTablesExist(year, SqlSecondConnection)) return;
  WarningBox(Fmt("That database has no data for %d-%d.", year, year + 1));
  SqlDisconnectFromServer(SqlSecondConnection);
  connected_ = false;
}

SecondBuilding::~SecondBuilding() {
  if (connected_) SqlDisconnectFromServer(SqlSecondConnection);
}
