#pragma once
// Window: "Edit Grade Values": what the building's grades are called and worth.
#include <functional>
#include <string>

#include "grades/editing_lock.h"
#include "sql/tables/Sql_SysInfo_Grades.h"

void EditGradeValuesWindow();

namespace grades {
// The same window for other grade values: transcripts keep those of each year.
struct GradeValuesEditor {
  std::string title, heading{};
  int sizeSlot;
  bool warnsOfRenaming = false;
  std::string whyReadOnly{};                         // "": they can be changed
  EditingLock* lock = nullptr;                       // of the building's own, which others may have
  std::function<bool(const GradeValueTable&)> save;  // false: the user has been told
};
void EditGradeValues(GradeValueTable, const GradeValuesEditor&);
}  // namespace grades
