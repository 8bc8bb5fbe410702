#pragma once
// Window: "Edit Grade Values": what the building's grades are called and worth.
#include <functional>
#include <string>

#include "session/draft.h"
#include "sql/tables/Sql_SysInfo_Grades.h"

void EditGradeValuesWindow();

namespace grades {
// The same window for other grade values: transcripts keep those of each year.
struct GradeValuesEditor {
  std::string title, heading{};
  int sizeSlot;
  bool warnsOfRenaming = false;
  std::string whyReadOnly{};                 // "": they can be changed
  Draft<GradeValueTable>* shared = nullptr;  // the building's own, which others may have
  // Afterwards the table is what is stored, if that is known. False: the user has been told.
  std::function<bool(GradeValueTable&)> save;
};
void EditGradeValues(GradeValueTable, const GradeValuesEditor&);
}  // namespace grades
