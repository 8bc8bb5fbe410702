#pragma once
// Window: Assign Advisees: a click assigns a student to an advisor or undoes that, and is stored right away.

void AssignAdvisees();
