#include "support/district.h"

#include "session/admin_info.h"
#include "session/student_index.h"
#include "sql/names.h"

TestDistrict::TestDistrict(Login login) {
  CurrentSchoolYear = 2017;
  BuildingTable = {};
  BuildingTable[0] = {"District", "0", ""};
  BuildingTable[1] = {"High School", "5", "001"};
  BuildingTable[2] = {"Middle School", "12", "002"};
  BuildingCount = 3;
  const bool district = login == District;
  BuildingSelectedFlags = {district, 1, district};
  LoggedInBuildingText = district ? "" : "5";
  ClearAdminInfo();
  CurrentAdminInfo = AdminInfoOfBuilding(district ? 0 : 1);
  RegisterTableNames(2017);
  RegisterBuildingTables(district ? 0 : 5, 2017);
  RegisterSysInfoTables(district ? 0 : 5, 2017);
}

TestDistrict::~TestDistrict() {
  ClearAdminInfo();
  BuildingSelectedFlags = {};
  BuildingCount = 0;
  LoggedInBuildingText = "";
  StudentGradeChoice = AllGrades;
  EditStudentPosition = 0;
}
