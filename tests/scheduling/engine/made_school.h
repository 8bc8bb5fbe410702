#pragma once
// A school of random courses in allCourses, and students who request them: to test and to time the search.
#include <random>

#include "scheduling/engine/requests.h"
#include "session/admin_info.h"

class MadeSchool {
 public:
  struct Plan {
    int courses, mostSections;  // mostSections: per course; if year-long, per term
    int periods;
    bool withTrimesters = false;
  };

  MadeSchool(Plan plan, unsigned seed) : plan_(plan), random_(seed) {
    LastPeriodNumber = static_cast<std::int16_t>(plan.periods);
    CycleDayCount = 2;
    allCourses.assign(CourseCount, {});
    for (int number = 1; number <= plan.courses; ++number) addCourse(allCourses[number]);
  }
  ~MadeSchool() { allCourses.assign(CourseCount, {}); }

  int below(int limit) { return static_cast<int>(random_() % limit); }

  StuSchedGradesRec fullDays() {  // as far as courses fit into the time left
    StuSchedGradesRec schedule;
    int left = plan_.periods * CycleDayCount * 12;
    for (int tries = 0; tries < 1000 && left > 0; ++tries) {
      const int course = 1 + below(plan_.courses), size = sizeOf(allCourses[course]);
      if (size > left || HasCourse(schedule, course)) continue;
      FirstEmptySlot(schedule)->course = static_cast<std::int16_t>(course);
      left -= size;
    }
    return schedule;
  }

  void shuffleChoices(scheduling::StudentRequests& student) {
    for (scheduling::Request& request : student.requests)
      for (int n = 1; n < std::ssize(request.choices); ++n)
        std::swap(request.choices[n], request.choices[below(n + 1)]);
  }

 private:
  static int sizeOf(const NewCoursesStruct& course) {  // periods times days times twelfths
    const int twelfths = IsYearLongCourse(course) ? 12 : 12 / TermFamilyPeriodCount(course.CourseTermType);
    return twelfths * (course.BlockLength + 1) * std::popcount(course.Sections[0].DaysMet);
  }

  void addCourse(NewCoursesStruct& course) {
    constexpr TermType families[] = {Term::Year, Term::Year, Term::Year, Term::Year,  Term::Sem1, Term::Sem1,
                                     Term::Sem1, Term::Qtr1, Term::Qtr1, Term::YrTri, Term::Tri1, Term::Hex1};
    const TermType family = families[below(plan_.withTrimesters ? 12 : 9)];
    course.CourseTermType = static_cast<std::uint8_t>(family);
    course.BlockLength = below(10) == 0;
    const bool alternates = below(7) == 0;
    const int terms = TermFamilyPeriodCount(family), parts = IsYearLongCourse(course) ? terms : 1;
    std::uint8_t count = 0;
    for (int classes = 1 + below(plan_.mostSections); classes > 0; --classes) {
      const int period = 1 + below(plan_.periods - course.BlockLength), days = alternates ? 1 + below(2) : 3;
      for (int part = 0; part < parts; ++part, ++count)
        course.Sections[count] = {
            .IsInUse = true,
            .SectionID = static_cast<std::uint8_t>(count + 1),
            .TermCode = static_cast<std::uint8_t>(TermOfFamily(family, parts > 1 ? part : below(terms))),
            .Period = static_cast<std::uint8_t>(period),
            .DaysMet = static_cast<std::uint16_t>(days)};
    }
  }

  Plan plan_;
  std::mt19937 random_;
};
