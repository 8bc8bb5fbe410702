#include "state/minnesota/graduation/progress/student_progress.h"

#include "platform/alerts.h"
#include "session/course_table.h"
#include "sql/connection.h"

namespace graduation {
std::optional<ProgressRun> ProgressRun::load(Students students, int level) {
  if (!LoadGradStandardsInfo() || !OpenGSYFile()) return {};
  const std::optional<CourseStandards> courses = LoadCourseStandardsForReport();
  if (!courses) return {};
  ProgressRun run;
  run.students_ = std::move(students);
  run.level_ = level;
  if (!run.readResults()) return {};
  run.nameCourses(*courses);
  if (run.requirements_.contains(0))
    WarningBox(
        "Some of the selected students don't have a Graduation Standard Year assigned to them.  Needed Standards can't "
        "be calculated for those students.");
  return run;
}

bool ProgressRun::readResults() {
  const OneMoment together;
  std::optional<GradYears> years = GradYears::load();
  std::optional<HighResults> results = years ? HighResults::load() : std::nullopt;
  if (!results) return false;
  years_ = std::move(*years);
  results_ = std::move(*results);
  if (level_ != HighLevel) return true;
  for (const StudentSummaryRecord* student : students_) {
    const int year = years_.year(student->StuRefNum);
    if (requirements_.contains(year)) continue;
    std::optional<Requirements> lines = year == 0 ? Requirements() : ReadGSYFile(year);
    if (!lines) return false;
    requirements_.emplace(year, std::move(*lines));
  }
  return true;
}

StudentProgress ProgressRun::of(Student student, Repeated repeated) const {
  const HighSpan rows = results_.of(student.StuRefNum);
  StudentProgress progress{student, years_.year(student.StuRefNum), {}, {}};
  for (const StandardsHighRow& row : rows)
    if (IsStandardOfLevel(row.HighStandardNum, level_) && (level_ == HighLevel || row.Result != NoHighResult))
      progress.results.push_back(row);
  if (repeated == Repeated::Hidden) progress.results = WithoutRepeatedStandards(progress.results);
  if (level_ == HighLevel) progress.needed = NeededStandardsOf(requirements_.at(progress.year), rows);
  return progress;
}

void ProgressRun::nameCourses(const CourseStandards& courses) {
  for (const auto& [year, requirements] : requirements_)
    for (const RequirementLine& line : requirements)
      for (const StandardNumber& standard : line.standards)
        if (const auto [names, isNew] = courses_.try_emplace(standard); isNew)
          for (const int course : courses.coursesOf(standard))
            names->second.push_back(Str_TrimTrailing(allCourses[course].CourseName));
}
}  // namespace graduation
