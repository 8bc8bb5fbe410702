#pragma once
// Window: the students who have a free period: how many of each grade, and who goes to which room.

void StudyAnalysisCommand();
void StudyListsCommand();
