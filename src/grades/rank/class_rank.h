#pragma once
// Each student's rank among the students of the same grade, by cumulative GPA.
#include <array>
#include <span>
#include <vector>

#include "grades/gpa/gpa.h"

class StudentRun;
struct RunStudent;

struct ClassRank {
  int place = 0;  // from 1; equal averages share one, and the next is skipped: 1, 2, 2, 4. 0: not ranked
  int of = 0;     // how many in the grade are ranked
  int percentile() const;
  bool operator==(const ClassRank&) const = default;
};

class ClassRanks {
 public:
  ClassRank of(int recordNumber) const;  // 0 of 0 for students of other buildings and adults
  // Record numbers by rank, then by name. Unranked students come last.
  std::span<const int> inOrder(int grade) const { return orders_.at(static_cast<std::size_t>(grade)); }

 private:
  friend ClassRanks ComputeClassRank(const StudentRun&, TermType);
  std::vector<ClassRank> ranks_;  // by record number
  std::array<std::vector<int>, 13> orders_;
};

// Ranks each grade level of the open building as of the end of a term, or with Term::None as of the beginning of the
// year. Students get no rank if they are not to be ranked, have attempted no credit, or lack a grade that counts.
// The run needs Rows::Schedules. Load the course table and the grade values first.
ClassRanks ComputeClassRank(const StudentRun&, TermType asOf);
Gpa GpaForClassRank(const RunStudent&, TermType asOf);  // the cumulative one, with the district's decimals
