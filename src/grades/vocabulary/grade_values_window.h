#pragma once
// Window: "Edit Grade Values": the names and values of the building's grades.
#include <functional>
#include <string>

#include "session/draft.h"
#include "sql/tables/Sql_SysInfo_Grades.h"

void EditGradeValuesWindow();

namespace grades {
// The same window for other grade values: transcripts keep each year's.
struct GradeValuesEditor {
  std::string title, heading{};
  int sizeSlot;
  bool warnsOfRenaming = false;
  std::string whyReadOnly{};                 // "": they can be changed
  Draft<GradeValueTable>* shared = nullptr;  // the building's own; another user may have them
  // Leaves what is now stored in the table, if that is known. False: the user has been told.
  std::function<bool(GradeValueTable&)> save;
};
void EditGradeValues(GradeValueTable, const GradeValuesEditor&);
}  // namespace grades
