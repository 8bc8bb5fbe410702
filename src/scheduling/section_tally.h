#pragma once
// How many students are in each section, and how many have asked for a course and have no section yet. Load the course
// table first.
#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "session/course_table.h"

class StudentRun;

struct SectionTally {
  struct Course {
    // By the semester or trimester that they wait for. If the course does not run all year, all are in the first.
    std::array<int, 3> requests{};
    std::array<int, 60> sections{};
    bool operator==(const Course&) const = default;
  };
  std::vector<Course> courses = std::vector<Course>(CourseCount);  // by number
  bool operator==(const SectionTally&) const = default;
};

// The active students of the open building, without adults.
std::optional<SectionTally> BuildSectionTally();    // none: the user has been told
SectionTally BuildSectionTally(const StudentRun&);  // needs Rows::Schedules
// Students reported to the state in this building, active or not. Needs Rows::Schedules | Rows::General.
SectionTally BuildSectionTallyFiltered(const StudentRun&, std::int32_t stateBuilding);

void SectionTally_Replace(const StuSchedGradesRec& before, const StuSchedGradesRec& after, SectionTally&);
void SectionTally_MoveToUnsectioned(int course, int section, SectionTally&);

int SectionTally_Get(int course, int section, const SectionTally&);  // section 0: requests[0]
// How many take the course, with a section or without; if it runs all year, only in the term of this section.
int SectionTally_CountForTerm(int course, int section, const SectionTally&);
int SectionTally_CountForTerm(int course, const NewCoursesStruct& asEdited, int section, const SectionTally&);
bool SectionTally_CourseHasStudents(int course, const SectionTally&);
bool SectionTally_CourseHasSectioned(int course, const SectionTally&);
bool SectionTally_IsFull(int course, int section, const SectionTally&);
