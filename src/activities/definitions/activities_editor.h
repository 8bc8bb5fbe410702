#pragma once
// Window: Edit Activity Definitions: a building's activities, and who coaches those that are active in a school year.

void EditActivityDefinitions();
