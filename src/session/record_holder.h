#pragma once
// Who has a record. Whoever types in one takes it by name (session/draft.h), and leaves a note with his own; both end
// with the connection at the latest.
#include <cstdint>
#include <optional>
#include <string>

#include "session/rights.h"
#include "sql/lock_holder.h"
#include "sql/named_lock.h"
#include "sql/names.h"

std::string OwnNote(const TableName&, std::int64_t key);  // the lock by which others see that it is held here

// Who else has it: the user's name; of one whom the district does not know by name the computer. Empty: there is no
// note. A lock table, whatever the key, tells it itself.
std::string HolderOf(const TableName&, std::int64_t key);
std::string HolderOfName(std::string_view lock);  // of a NamedLock: the computer, or "Another user"

// Why a record can't be changed that others could have open: it's them, unless the user lacks the right.
void Alert_ReadOnlyRecord(Right, const TableName&, std::int64_t key);
