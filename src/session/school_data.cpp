#include "session/school_data.h"

#include "platform/alerts.h"

bool ReadSysInfoSchoolData() {
  SqlErrorList e;
  const Rc rc = ReadOfOpenBuildings([&](AdminInfoRecord& building, int index) {
    const Rc read = SqlLoadAll_SysInfo_SchoolData(e, building.SchoolData);
    if (SqlSucceeded(read))
      for (SchoolDataLine& line : building.SchoolData.Lines)
        if (line.BuildingNumber == 0) line.BuildingNumber = static_cast<std::int16_t>(BuildingNumberAt(index));
    return read;
  });
  return SqlSucceededOrTold(rc, e, "Error reading SYSINFO School data.");
}

bool SaveSysInfoSchoolData() {
  SqlErrorList e;
  return SqlSucceededOrTold(SqlWriteAll_SysInfo_SchoolData(e, CurrentAdminInfo->SchoolData), e,
                            "Error saving SYSINFO School data.");
}

bool EndOfYearDaysSet(std::string_view menu) {
  for (int index = 1; index < BuildingCount; ++index) {
    const AdminInfoRecord* building = AdminInfoOfBuilding(index);
    if (!building || building->SchoolData.YearCapture) continue;
    WarningBox("Please set the End of Year Day # " + std::string(Login_IsDistrictLevel() ? "for all buildings " : "") +
               "using " + std::string(menu) + ".");
    return false;
  }
  return true;
}
