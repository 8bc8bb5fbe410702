#pragma once
// The prerequisites of one course as the rows that the user moves about.
#include "scheduling/prerequisites/definitions.h"

namespace scheduling {
struct RequirementRow {
  enum Kind { Course, And /* ends a group */, NewGroup /* the last row */ } kind;
  int group;  // from 0
  Prerequisite entry = {};
  bool isFollowedByOr = false;
};

class CourseRequirements {
 public:
  CourseRequirements(const PrerequisiteSet&, int course);

  std::vector<RequirementRow> rows() const;
  // Into that group, which may be a new last one; its entries are then in the order of their names.
  void add(Prerequisite, int group, const TranscriptTables&);
  void remove(const RequirementRow&);  // and its group, if nothing else is in it
  void putInto(PrerequisiteSet&) const;

 private:
  int course_;
  std::vector<std::vector<Prerequisite>> groups_;
};
}  // namespace scheduling
