#pragma once
// What the High Standards Progress Report says about its students, on paper and in its files.
#include <map>

#include "state/minnesota/graduation/content_standards.h"
#include "state/minnesota/graduation/reported_students.h"
#include "state/minnesota/graduation/requirements.h"
#include "students/records/grad_standards.h"

namespace graduation {
enum class Repeated { Hidden, Included };

struct StudentProgress {
  Student student;
  int year;  // of graduation; 0: none
  HighRows results;
  std::vector<NeededStandards> needed;  // the lower levels have no requirements
};

class ProgressRun {
 public:
  static std::optional<ProgressRun> load(Students, int level);  // none: the user has been told

  const Students& students() const { return students_; }
  int level() const { return level_; }
  StudentProgress of(Student, Repeated) const;
  const std::vector<std::string>& coursesOffering(const StandardNumber& needed) const { return courses_.at(needed); }

 private:
  bool readResults();
  void nameCourses(const CourseStandards&);

  Students students_;
  int level_ = HighLevel;
  GradYears years_;
  HighResults results_;
  std::map<int, Requirements> requirements_;                    // by year
  std::map<StandardNumber, std::vector<std::string>> courses_;  // their names, for every required standard
};
}  // namespace graduation
