#pragma once
// Window: what stands where in the three staff windows, what it accepts, and what a new record begins with.
#include "platform/fields.h"
#include "staff/staff_records.h"

namespace staff {
// Once their dialog is open.
std::vector<Field<LicensedStaffRec>> LicensedFields();
std::vector<Field<NonlicensedStaffRec>> NonlicensedFields();
std::vector<Field<StaffAssignmentRec>> AssignmentFields();

LicensedStaffRec NewLicensedStaff();
NonlicensedStaffRec NewNonlicensedStaff();
StaffAssignmentRec NewAssignment(int licensedStaff);
}  // namespace staff
