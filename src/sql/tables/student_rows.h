#pragma once
// What the tables with rows of students have in common.
#include "sql/table.h"

inline Cond OfStudent(std::uint32_t stuRefNum) { return {"StuRefNum=?", {Arg(stuRefNum)}}; }

// Rows of number 0 would belong to every student who has no number yet.
inline Rc RefuseNobody(SqlErrorList& e, std::uint32_t stuRefNum) {
  if (stuRefNum != 0) return 0;
  AddProgramErrorToErrorList(e, "Unable to save record.");
  return -1;
}

// All of the student's rows, or those before.
template <class R>
Rc ReplaceStudent(const Table<R>& table, SqlErrorList& e, std::uint32_t stuRefNum, const std::vector<R>& rows) {
  const Rc rc = RefuseNobody(e, stuRefNum);
  return SqlSucceeded(rc) ? table.replace(e, OfStudent(stuRefNum), rows) : rc;
}
