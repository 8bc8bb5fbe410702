#pragma once
// Window: Edit Special Commendations: the awards that a student can earn in an activity.

void EditSpecialCommendations();
