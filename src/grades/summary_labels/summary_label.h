#pragma once
// What a summary label says about a student's year. Load the course table and the grade values first.
#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "attendance/attendance_tally.h"
#include "grades/rank/class_rank.h"
#include "session/course_table.h"
#include "sql/tables/Sql_Standards.h"
#include "students/runs/student_run.h"

namespace grades {

struct SummaryLabelEntry {  // a grade that can earn credit
  ScheduleLine section;
  int column;  // its preferred column, from 0
  std::string course, grade, credit;
};

struct SummaryLabel {
  const StudentSummaryRecord* student;
  Seconds1904 graduation = 0;
  std::vector<SummaryLabelEntry> entries{};
  std::string gradStatus{};  // Minnesota's line; empty: none
  std::optional<TallyRow> attendance{};
  std::optional<double> credits{};  // these two: only from the grade in which they begin to count
  std::optional<Gpa> cumulative{};
  ClassRank rank{};
};
SummaryLabel summaryLabelOf(const RunStudent&, TermType);  // except GRAD status, attendance and rank

bool IsGradStatusGrade(int grade);                                        // only in Minnesota
std::string gradStatusLine(const std::vector<StandardsBasicRow>* tests);  // of one student; null: they can't be read

// Three columns of `rows` rows on the label, and three on its continuation. Each is in the order of schedules.
using LabelColumns = std::array<std::vector<const SummaryLabelEntry*>, 6>;
LabelColumns distribute(std::span<const SummaryLabelEntry>, int rows);

}  // namespace grades
