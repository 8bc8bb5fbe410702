#pragma once
// Window: Assign Advisees: a click gives a student to an advisor or takes him away, and is stored at once.

void AssignAdvisees();
