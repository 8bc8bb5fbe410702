#pragma once
#include "students/runs/student_run.h"

// For a command made up of others. While it exists, StudentRun::load copies these rows instead of reading them again,
// so that all parts show the same moment. Not for parts that write such rows.
class SharedRun {
 public:
  explicit SharedRun(const StudentRun&);
  ~SharedRun();
  SharedRun(const SharedRun&) = delete;
  SharedRun& operator=(const SharedRun&) = delete;

 private:
  const StudentRun* before_;
};
