#pragma once
// The place of each student among those of the same grade, by cumulative GPA.
#include <array>
#include <span>
#include <vector>

#include "grades/gpa/gpa.h"

class StudentRun;
struct RunStudent;

struct ClassRank {
  int place = 0;  // from 1; equal averages share one, and the next is left out: 1, 2, 2, 4. 0: not ranked
  int of = 0;     // how many of the grade have a place
  int percentile() const;
  bool operator==(const ClassRank&) const = default;
};

class ClassRanks {
 public:
  ClassRank of(int recordNumber) const;  // of a student of another building, or an adult: 0 of 0
  // Record numbers by place, then by name. Those without a place come last.
  std::span<const int> inOrder(int grade) const { return orders_.at(static_cast<std::size_t>(grade)); }

 private:
  friend ClassRanks ComputeClassRank(const StudentRun&, TermType);
  std::vector<ClassRank> ranks_;  // by record number
  std::array<std::vector<int>, 13> orders_;
};

// All grades of the open building as of the end of a term, or with Term::None at the beginning of the year. A student
// gets no place who is not to be ranked, has attempted no credit, or lacks a grade that counts.
// The run has Rows::Schedules; the course table and the grade values are loaded.
ClassRanks ComputeClassRank(const StudentRun&, TermType asOf);
Gpa GpaForClassRank(const RunStudent&, TermType asOf);  // the cumulative one, with the district's decimals
