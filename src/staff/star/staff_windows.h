#pragma once
// Window: Edit Licensed Staff and Edit Nonlicensed Staff: one person at a time, in the order of names.

void OpenLicensedStaffWindow(), OpenNonlicensedStaffWindow();
