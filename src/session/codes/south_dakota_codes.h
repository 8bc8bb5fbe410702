#pragma once
// South Dakota's codes.
#include "session/codes/code_table.h"

extern const CodeTable Race_SD, MealEligibility_SD, GraduateStatus_SD, EnrollmentStatus_SD, SpEdCategory_SD,
    InstructionalProgram_SD, PrimaryDisability_SD, MultipleDisability_SD;
