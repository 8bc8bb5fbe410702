#pragma once
// Window: Edit Activity Rosters: the students of one activity in the open school year.

void EditActivityRosters();
