#include "attendance/reasons_cutoffs.h"

bool ReadReasonsAndCutoffs(bool tellUser) {
  SqlErrorList e;
  ReasonsAndCutoffs read;
  Rc rc = SqlLoadAll_SysInfo_Reasons(e, read);
  if (SqlSucceeded(rc)) rc = SqlLoadAll_SysInfo_Cutoffs(e, read);
  if (SqlSucceeded(rc))
    static_cast<ReasonsAndCutoffs&>(*CurrentAdminInfo) = read;
  else if (tellUser)
    DisplaySqlError("Error reading SYSINFO data.", e);
  return SqlSucceeded(rc);
}

bool WriteReasonsAndCutoffs(const ReasonsAndCutoffs& settings) {
  SqlErrorList e;
  AllOrNothing writing;
  Rc rc = SqlWriteAll_SysInfo_Reasons(e, settings);
  if (SqlSucceeded(rc)) rc = SqlWriteAll_SysInfo_Cutoffs(e, settings);
  if (SqlSucceeded(rc)) rc = writing.commit(e);
  if (!SqlSucceededOrTold(rc, e, "Error saving SYSINFO data.")) return false;
  static_cast<ReasonsAndCutoffs&>(*CurrentAdminInfo) = settings;
  return true;
}
