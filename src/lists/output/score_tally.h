#pragma once
// Window: the table above a list of one test: how many girls and boys in each grade have a score in the range.
#include "testscores/gender_tally.h"

void DrawGenderTally(const testscores::GenderTally&);  // starts at lineY
