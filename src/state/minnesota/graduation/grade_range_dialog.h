#pragma once
// Window: the options dialogs that begin with a range of grades.
#include "platform/ask_options.h"
#include "state/minnesota/graduation/reported_students.h"

namespace graduation {
constexpr ItemId FromGradeField = 1101, ToGradeField = 1102;
constexpr int LastGrade = 12, AnyGrade = 999'999'999;

// Runs the dialog that was opened last, for a GradeRange or options derived from it.
template <class Options>
bool AskForGrades(Dialog dialog, Options& options, int highest, std::vector<Field<Options>> others = {}) {
  others.insert(others.begin(), {Field_Number(FromGradeField, &GradeRange::fromGrade, 0, highest),
                                 Field_Number(ToGradeField, &GradeRange::toGrade, 0, highest)});
  return Dlg_AskOptions(dialog, std::move(others), options);
}
}  // namespace graduation
