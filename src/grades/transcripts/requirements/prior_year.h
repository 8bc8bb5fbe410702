#pragma once
// Window: copies the requirements of a class that graduates up to four years earlier.
#include "grades/transcripts/graduation_requirements.h"

namespace requirements {
bool HasSubjectAreas(const GraduationRequirements&);  // false: the user has been told
void SortSubjectAreas(GraduationRequirements&);       // by ID

// These ask for the year. False: nothing has changed.
bool ImportSubjectAreas(GraduationRequirements&);  // with their groups, but without courses and credits
// Copies into existing areas. Each course moves on by as many years, if it then has the same number and name.
bool ImportGradCredReqs(GraduationRequirements&, const TranscriptTables&);
}  // namespace requirements
