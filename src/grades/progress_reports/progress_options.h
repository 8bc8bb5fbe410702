#pragma once
// Window: Progress Reports and Clear Progress Reports: which files, and for printing, which students.
#include <optional>

#include "platform/dates.h"
#include "students/runs/student_selection.h"

namespace grades {

struct ProgressDates {  // the beginnings of the first and the last day
  Seconds1904 start = 0, end = 0;
  bool contains(Seconds1904) const;
  bool operator==(const ProgressDates&) const = default;
};

struct ProgressReportChoices : ProgressDates {
  int teacherItem = 0;  // the teacher's number + 1
  bool mailingAddress = true, jobForEachStudent = false;
  bool operator==(const ProgressReportChoices&) const = default;
};
struct ProgressReportOptions : ProgressReportChoices {
  StudentSelection students;
  bool byTeacher() const { return students.by == PickBy::All; }  // everybody, but only from one teacher's files
  int teacher() const { return teacherItem - 1; }
};

// None: canceled.
std::optional<ProgressReportOptions> ProgressReportsDialog();
std::optional<ProgressDates> ClearProgressReportsDialog();

}  // namespace grades
