#pragma once
// Window: "Edit Grade Values": what the building's grades are called and worth.

void EditGradeValuesWindow();
