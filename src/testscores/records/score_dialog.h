#pragma once
// Window: adds or edits one test score. It writes nothing.
#include "sql/tables/Sql_Students.h"
#include "testscores/records/score_entries.h"

namespace testscores {
// A new entry is offered the tests that this workstation uses. False: cancelled, and the entry is as it was.
bool EditTestScore(ScoreEntry&, const StudentSummaryRecord&);
}  // namespace testscores
