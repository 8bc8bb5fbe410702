#pragma once
// Window: the table above a list of one test: how many girls and boys of each grade have a score in the range.
#include "testscores/gender_tally.h"

void DrawGenderTally(const testscores::GenderTally&);  // from lineY on
