#include "scheduling/schedule_rows.h"

#include <algorithm>
#include <bitset>

#include "scheduling/schedule_slots.h"
#include "session/admin_info.h"
#include "session/student_index.h"

namespace scheduling {
std::vector<RunStudent> members(const StudentRun& run, int fromGrade, int toGrade) {
  std::vector<RunStudent> students = run.students(Who::Building);
  std::erase_if(students, [&](const RunStudent& student) {
    return !student.summary->IsMember || student.summary->Grade < fromGrade || student.summary->Grade > toGrade;
  });
  std::ranges::stable_sort(students, CompareStudents_Name, &RunStudent::slot);
  return students;
}

Seats::Seats(const std::vector<RunStudent>& students) {
  for (const RunStudent& student : students)
    for (const ScheduleSlot& slot : student.grades->slots)
      if (IsCourseNumber(slot.course)) byCourse_[slot.course].push_back({student, &slot});
}

std::vector<Seat> Seats::in(int course, int section) const {
  std::vector<Seat> seats;
  for (const Seat& seat : of(course))
    if (seat.slot->section == section && (seats.empty() || seats.back().student.slot != seat.student.slot))
      seats.push_back(seat);
  return seats;
}

std::vector<ScheduleSlot> takenSlots(const StuSchedGradesRec& schedule) {
  std::vector<ScheduleSlot> taken = FilledSlots(schedule);
  std::erase_if(taken, [](const ScheduleSlot& slot) { return !IsCourseNumber(slot.course); });
  return taken;
}

TermType lockedTerm(const ScheduleSlot& slot) {
  const TermType term =
      slot.sectionLock == LockedIntoSection ? GetSectionTermCode(slot.course, slot.section) : slot.sectionLock;
  return term <= Term::YrTri ? term : Term::None;
}

bool inTermReport(TermType chosen, TermType section) { return TermsOverlap(chosen, section) || IsWholeYear(section); }

std::vector<Registered> registeredCredits(const StuSchedGradesRec& schedule) {
  std::vector<Registered> registered;
  std::bitset<CourseCount> countedWhole;
  for (const ScheduleSlot& slot : takenSlots(schedule)) {
    double credit = allCourses[slot.course].Weight;
    if (IsYearLongCourse(allCourses[slot.course]) && slot.sectionLock) {
      credit /= IsYearCourse(slot.course) ? 2 : 3;
    } else if (IsYearLongCourse(allCourses[slot.course])) {
      if (countedWhole[slot.course]) continue;
      countedWhole.set(slot.course);
    }
    registered.push_back({slot.course, credit});
  }
  return registered;
}

double sumOf(const std::vector<Registered>& courses) {
  double sum = 0;
  for (const Registered& course : courses) sum += course.credit;
  return Num_RoundDecimals(sum, 3);
}

std::vector<SchedulePrintLine> classLines(const StuSchedGradesRec& schedule, TermType chosen) {
  std::vector<SchedulePrintLine> lines;
  for (const ScheduleSlot& slot : takenSlots(schedule)) {
    const auto term = GetSectionTerm(slot.course, slot.section), first = GetSectionPeriod(slot.course, slot.section);
    if (!term || !first || !inTermReport(chosen, *term)) continue;
    const int end = std::min(*first + allCourses[slot.course].BlockLength + 1, PeriodLimit);
    for (std::int16_t period = *first; period < end; ++period)
      lines.push_back({{static_cast<TermType>(*term), slot.course, period, slot.section}, TermNames[*term]});
  }
  std::ranges::stable_sort(lines, ScheduleLineBefore);
  return lines;
}

std::string cycleDaysText(unsigned days, char otherDay) {
  std::string text;
  for (int day = 0; day < CycleDayCount; ++day) text += days >> day & 1 ? CycleDayLabels[day] : otherDay;
  return text;
}

std::string sectionID(int course, int section) { return Fmt("%03d%02d", course, section); }

std::string assignedTeacherName(int course, int section) {
  return GetSectionTeacher(course, section) > 0 ? GetSectionTeacherName(course, section) : "";
}
std::string assignedRoomName(int course, int section) {
  return GetSectionRoom(course, section) > 0 ? GetSectionRoomName(course, section) : "";
}
}  // namespace scheduling
