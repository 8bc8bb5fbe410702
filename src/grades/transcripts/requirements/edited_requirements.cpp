#include "grades/transcripts/requirements/edited_requirements.h"

#include "grades/transcripts/requirements/prior_year.h"
#include "session/ensure_tables.h"

namespace requirements {
namespace {
std::optional<GraduationRequirements> read(int gradYear) {
  std::optional<GraduationRequirements> stored = LoadGradCredReqs(gradYear);
  if (stored) SortSubjectAreas(*stored);
  return stored;
}
}  // namespace

// Merged as a whole: a course counts in one area, and the total covers all areas.
EditedRequirements::EditedRequirements(int gradYear)
    : Draft({.what = "the graduation requirements",
             .right = Right::Grades,
             .tables = {&names::CreditRequirements},
             .row = [=](SqlErrorList& e) { return SqlLockGradCredReqs(e, gradYear); },
             .lockTables = {&names::Lock_CreditReqsFile},
             .read = [=](bool) { return read(gradYear); },
             .write = [](auto& edited, auto&) { return SaveGradCredReqs(edited); }}) {}

bool EditedRequirements::save() {
  return SqlEnsureTableExists(names::CreditRequirements, now.gradYear - 1) && Draft::save();
}
}  // namespace requirements
