#pragma once
// Window: Edit School Data of Iowa, Wisconsin, Nebraska and South Dakota.

bool HasSchoolDataInEditMenu();  // Minnesota and South Dakota have theirs in their own menus
void EditSchoolDataCommand();    // for the district's state
void SIMSEditSchoolDataDialog_SD();
