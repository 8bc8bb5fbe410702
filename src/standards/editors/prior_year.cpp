#include "standards/editors/prior_year.h"

#include <algorithm>

#include "platform/alerts.h"
#include "session/ensure_tables.h"
#include "session/rights.h"
#include "sql/ensure.h"
#include "sql/queries.h"
#include "standards/sb_definitions.h"

namespace {
const TableName* const tables[] = {&names::SB_SubjectAreas,    &names::SB_Standards,  &names::SB_StandardInstances,
                                   &names::SB_BenchmarkGroups, &names::SB_Benchmarks, &names::SB_BenchmarkInstances,
                                   &names::SB_ResultDefs};

std::string lastYears(const TableName& table) { return table.made(CurrentSchoolYear - 1, LoggedInBuilding()); }

const char* whyNotCopied() {  // null: they can be
  for (const TableName* table : tables) {
    bool hasRows = false;
    if (!TableHasRows(*table, hasRows)) return "This year's definitions can't be read.";
    if (hasRows) return "This building already has definitions for this year.";
  }
  const bool found = std::ranges::all_of(tables, [](const TableName* table) { return TableExists(lastYears(*table)); });
  return found ? nullptr : "Last year's definitions of this building were not found.";
}

bool copyAll(SqlErrorList& errors) {
  AllOrNothing copying;
  for (const TableName* table : tables)
    if (!SqlSucceeded(SqlExecDefault(errors, BuildInsertSelectAll(lastYears(*table), *table)))) return false;
  return SqlSucceeded(copying.commit(errors));
}
}  // namespace

void ImportSBDefinitionsFromPriorYear() {
  if (!MayChange(Right::StandardsAndBenchmarks)) return Alert_ReadOnlyRights();
  const SBEditLock lock;
  if (!lock.held()) return;
  const std::string refusal = "Unable to import from prior year.";
  if (!SqlEnsureTableExists(names::SB_SubjectAreas)) return WarningBox(refusal);
  if (const char* reason = whyNotCopied()) return WarningBox(refusal + "\n\n" + reason);
  SqlErrorList errors;
  if (copyAll(errors))
    WarningBox("Successfully imported the Standards and Benchmarks definitions for this building.");
  else
    DisplaySqlError("SQL error during import process.", errors);
}
