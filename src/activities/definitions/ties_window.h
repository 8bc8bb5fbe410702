#pragma once
// Window: Activities and Special Commendations: which commendations belong to which activity.

void OpenActivitiesWindow();
