#pragma once
// A student's rows and the student in memory change together, or not at all.
#include "session/student_index.h"
#include "sql/connection.h"

// Runs in its own transaction, or as part of the open one, whose locks stay. Without keep(), everything is as before.
class StudentChange {
 public:
  StudentChange(SqlErrorList& errors, int recordNumber);
  ~StudentChange();
  StudentChange(const StudentChange&) = delete;
  StudentChange& operator=(const StudentChange&) = delete;
  bool keep();  // false: nothing was kept, and `errors` says why

 private:
  AllOrNothing writing_;
  SqlErrorList& errors_;
  int recordNumber_;
  StudentSummaryRecord before_;
  bool kept_ = false;
};
