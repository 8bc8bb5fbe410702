#pragma once
// Who has a record. Typing in one claims it by name (session/draft.h), and leaves a note with the user's name. Both end
// with the connection at the latest.
#include <cstdint>
#include <optional>
#include <string>

#include "session/rights.h"
#include "sql/lock_holder.h"
#include "sql/named_lock.h"
#include "sql/names.h"

std::string OwnNote(const TableName&, std::int64_t key);  // the lock that tells others that this user has it

// Who else has it: the user's name, or the computer if the district doesn't know the user. Empty: there is no note. A
// lock table says itself who has it, whatever the key.
std::string HolderOf(const TableName&, std::int64_t key);
std::string HolderOfName(std::string_view lock);  // of a NamedLock: the computer, or "Another user"

// Tells why a record can't be changed: the user lacks the right, or somebody else has it open.
void Alert_ReadOnlyRecord(Right, const TableName&, std::int64_t key);
