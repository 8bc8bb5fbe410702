#pragma once
// Window: Edit Graduation Credit Requirements: the courses and credits of each subject area, and the total.
void EditGradCreditRequirements();
