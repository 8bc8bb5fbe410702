#pragma once
// What reports have in common when they read students' schedules.
#include <string>
#include <vector>

#include "session/course_table.h"
#include "students/runs/student_run.h"

namespace scheduling {
constexpr int LastGrade = 12, PeriodLimit = 10;  // periods run from 0 to 9
constexpr int StudyHallCourse = 600;

// The active students of the open building in a range of grades, by name.
std::vector<RunStudent> members(const StudentRun&, int fromGrade = 0, int toGrade = LastGrade);

// The students who are in a section or have asked for a course, in the order in which they were given.
struct Seat {
  RunStudent student;
  const ScheduleSlot* slot;
};
class Seats {
 public:
  explicit Seats(const std::vector<RunStudent>&);
  const std::vector<Seat>& of(int course) const { return byCourse_[course]; }  // one for each slot
  std::vector<Seat> in(int course, int section) const;                         // each student once

 private:
  std::vector<std::vector<Seat>> byCourse_{CourseCount};
};

std::vector<ScheduleSlot> takenSlots(const StuSchedGradesRec&);  // those with a course, by its number
TermType lockedTerm(const ScheduleSlot&);                        // into which a request is forced; none: it is free
// Like TermsOverlap, but a section that is itself coded for the whole year belongs to every term.
bool inTermReport(TermType chosen, TermType section);

// A course that runs all year counts once, however many free slots hold it; a locked slot counts its share of the year.
struct Registered {
  int course;
  double credit;
};
std::vector<Registered> registeredCredits(const StuSchedGradesRec&);
double sumOf(const std::vector<Registered>&);  // to a thousandth, as it is printed

struct SchedulePrintLine : ScheduleLine {
  std::string TermText = {};
  std::string StudyRooms = {};  // of a study hall: each room after the days on which it is used
};
// A line for each period of each class, in the order of schedules.
std::vector<SchedulePrintLine> classLines(const StuSchedGradesRec&, TermType chosen);

std::string cycleDaysText(unsigned days, char otherDay = ' ');  // a character for each day of the cycle: "1 3 5 "
std::string sectionID(int course, int section);                 // as files have it: "01203"
std::string assignedTeacherName(int course, int section), assignedRoomName(int course, int section);  // 0 has no name
}  // namespace scheduling
