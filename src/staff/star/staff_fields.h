#pragma once
// Window: the fields of the three staff windows, what they accept, and what a new record begins with.
#include "platform/fields.h"
#include "staff/staff_records.h"

namespace staff {
// Call when their dialog is open.
std::vector<Field<LicensedStaffRec>> LicensedFields();
std::vector<Field<NonlicensedStaffRec>> NonlicensedFields();
std::vector<Field<StaffAssignmentRec>> AssignmentFields();

LicensedStaffRec NewLicensedStaff();
NonlicensedStaffRec NewNonlicensedStaff();
StaffAssignmentRec NewAssignment(int licensedStaff);
}  // namespace staff
