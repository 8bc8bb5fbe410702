#pragma once
// Window: the programs that a Nebraska student takes part in.
#include <vector>

#include "platform/columns.h"
#include "sql/tables/Sql_ProgramsFact.h"

// Edits the caller's copy of a student's facts, which the caller saves. True: something may have changed.
bool ProgramFactsDialog_NE(std::vector<ProgramFactRecord>&);
extern const std::vector<ListColumn<ProgramFactRecord>> ProgramFactColumns;
