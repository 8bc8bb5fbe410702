#pragma once
// Window: the classes of one grading period for which lists are printed or grades are entered.
#include <bitset>
#include <functional>
#include <vector>

#include "reports/course_sections.h"
#include "session/course_table.h"

struct ClassListOptions {
  enum Purpose { ClassLists, GradeEntry } purpose = ClassLists;
  int MarkingSystem = 1, GradingPeriod = 1;  // as GradingPeriodToTermType takes them
  bool GradeVerification = false;            // ClassLists only

  enum Select { Sequential = 1, Random, Teacher } SelectMode = Sequential;
  int FromCourse = 1, ToCourse = CourseCount - 1;  // in either order
  struct Picked {
    int course;
    std::bitset<61> sections;  // by number
  };
  std::vector<Picked> PickedCourses = {};
  int TeacherItem = 1;  // the teacher's number plus one

  TermType term() const { return GradingPeriodToTermType(MarkingSystem, GradingPeriod); }
};

// Load courses and teachers first; false: canceled. `hasClasses` checks the choice. If there is nothing, it tells the
// user, who then chooses again.
bool ClassListsDialog(ClassListOptions&, const std::function<bool()>& hasClasses = {});

// Active sections that overlap the grading period: by course number, then by term and period.
std::vector<ListSection> ChosenSections(const ClassListOptions&);
