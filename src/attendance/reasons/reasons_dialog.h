#pragma once
// Window: the building's reasons for missing a class and its cutoffs, and from there the retroactive run.

void ReasonsAndCutoffsDialog();
