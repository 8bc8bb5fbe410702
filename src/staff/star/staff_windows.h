#pragma once
// Window: Edit Licensed Staff and Edit Nonlicensed Staff: one person at a time, sorted by name.

void OpenLicensedStaffWindow(), OpenNonlicensedStaffWindow();
