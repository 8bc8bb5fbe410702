#pragma once
// Window: Licensed Staff Assignments: one person at a time, with the list of assignments and the selected one's fields.

void OpenStaffAssignmentsWindow();
