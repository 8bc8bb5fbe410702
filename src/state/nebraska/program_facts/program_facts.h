#pragma once
// Window: the programs that a Nebraska student takes part in.
#include <vector>

#include "platform/columns.h"
#include "sql/tables/Sql_ProgramsFact.h"

// Edits a student's facts as they stand in an edit window, which saves them. True: something may have changed.
bool ProgramFactsDialog_NE(std::vector<ProgramFactRecord>&);
extern const std::vector<ListColumn<ProgramFactRecord>> ProgramFactColumns;
