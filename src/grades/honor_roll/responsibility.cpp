#include "grades/honor_roll/responsibility.h"

#include "grades/honor_roll/honor_roll_gpa.h"
#include "platform/alerts.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "session/student_index.h"

namespace grades {
std::optional<ResponsibilityMarks> ResponsibilityMarks::load(TermType term) {
  ResponsibilityMarks marks;
  marks.term_ = term;
  if (!District_HonorRollAsksResponsibility()) return marks;

  std::optional<SBDefinitions> definitions = LoadSBDefinitions();
  if (!definitions) return {};
  std::vector<std::uint32_t> students;
  for (const StudentSummaryRecord& student : MemoryList)
    if (IsActiveGradeStudentInBuilding(student)) students.push_back(student.StuRefNum);
  std::optional<SBResultsByStudent> results = SBResultsByStudent::load(students);
  if (!results) {
    WarningBox("An error occurred finding standards and benchmarks.  Unable to continue.");
    return {};
  }
  marks.definitions_ = std::move(*definitions);
  marks.results_ = std::move(*results);
  return marks;
}

std::vector<int> ResponsibilityMarks::of(std::uint32_t stuRefNum, int course) const {
  std::vector<int> marks;
  const std::span<const SBResult> results = results_.of(stuRefNum);
  if (results.empty()) return marks;
  for (const char* benchmark : {"01", "02", "03"}) {
    const SBKey key{"01", "01", "01", benchmark, SBInstance{.course = true, .number = course}.id()};
    const SBResult* latest =
        LatestSBResult(results, {.key = key, .term = TermShortNames[term_], .year = CurrentSchoolYear % 100});
    const std::string symbol = latest ? SBResult_Symbol(definitions_, *latest) : "";
    if (symbol.size() == 1 && symbol >= "1" && symbol <= "4") marks.push_back(Num_FromText(symbol));
  }
  return marks;
}
}  // namespace grades
