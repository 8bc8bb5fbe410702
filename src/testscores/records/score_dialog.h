#pragma once
// Window: adds or edits one test score. It writes nothing.
#include "sql/tables/Sql_Students.h"
#include "testscores/records/score_entries.h"

namespace testscores {
// For a new entry it offers the tests that this workstation uses. False: canceled, and the entry is unchanged.
bool EditTestScore(ScoreEntry&, const StudentSummaryRecord&);
}  // namespace testscores
