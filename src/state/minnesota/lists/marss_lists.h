#pragma once
// Window: MARSS Data Lists: the user chooses fields, students and their order, and may save that under a name.

void MarssDataListsCommand();
