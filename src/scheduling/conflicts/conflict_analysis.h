#pragma once
// Window: which courses could be taught in the same period as those that the user picks.

void ConflictAnalysisCommand();
