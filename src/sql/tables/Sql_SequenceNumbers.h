#pragma once
// Sequence numbers of the files sent to the state of Wisconsin, shared by all workstations.
#include <cstdint>

#include "sql/errors.h"

enum class SequenceNumber { ISES_ISL = 1, WSN_Loc };
// Read with `lock` in a transaction, write the next number and commit: then no other export takes the same one.
Rc SqlGetValue_SequenceNumbers(SqlErrorList&, std::int32_t& value, SequenceNumber, bool lock);
Rc SqlSetValue_SequenceNumbers(SqlErrorList&, std::int32_t value, SequenceNumber);
