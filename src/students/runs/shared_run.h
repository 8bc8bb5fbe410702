#pragma once
#include "students/runs/student_run.h"

// For a command that is made of others. While it lives, StudentRun::load copies these rows instead of reading them
// again, so that all parts tell of the same moment. Not for parts that write such rows.
class SharedRun {
 public:
  explicit SharedRun(const StudentRun&);
  ~SharedRun();
  SharedRun(const SharedRun&) = delete;
  SharedRun& operator=(const SharedRun&) = delete;

 private:
  const StudentRun* before_;
};
