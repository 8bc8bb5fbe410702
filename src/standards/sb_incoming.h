#pragma once
// Results that teachers' grade books have left for the office.
#include "standards/sb_definitions.h"

// Posts one teacher's waiting rows of the open building and year, and removes them: all of it or nothing. The caller
// holds the SBEditLock and has refreshed MemoryList. False: the teacher has sent nothing, or `errors` says what failed
// and the rows wait for the next run. The user is told nothing. `unknown` are the results whose ID the subject area
// lacks: they are stored without it.
bool ImportSBResultsFromDropFiles(SqlErrorList& errors, const SBDefinitions&, int teacherNumber,
                                  std::vector<SBResult>& unknown);
