#include "students/records/student_change.h"

StudentChange::StudentChange(SqlErrorList& errors, int recordNumber) : errors_(errors), recordNumber_(recordNumber) {
  if (MemList_IsValidIndex(recordNumber)) before_ = MemoryList[static_cast<std::size_t>(recordNumber)];
}

StudentChange::~StudentChange() {
  if (!kept_) MemList_Put(recordNumber_, before_);
}

bool StudentChange::keep() { return kept_ = SqlSucceeded(writing_.commit(errors_)); }
