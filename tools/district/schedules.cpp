// Every student's classes, which do not overlap, half a year of grades, and the credits that older ones bring along.
#include <algorithm>
#include <array>

#include "grades/vocabulary/grade_columns.h"
#include "sample.h"
#include "session/course_table.h"
#include "sql/names.h"

namespace {
constexpr int Periods = 7, EndOfSemester = 86;                // a school day, from 0
constexpr int StudyHallEvery = 7, SecondStudyHallEvery = 35;  // students
constexpr std::uint8_t Incomplete = 1, F = 2, B = 10, APlus = 14, Outstanding = 16;

// One class of each block that a student has asked for, each in a period of its own.
class DayPlan {
 public:
  DayPlan(std::vector<CourseBlock>& blocks, const std::vector<std::size_t>& asked) : blocks_(blocks) {
    for (const std::size_t block : asked) {
      std::array<bool, Periods + 1> tried{};
      place(&blocks[block], tried);
    }
  }
  // Fills the periods that are still free with other electives, if there are seats.
  void fill(int grade) {
    for (int period = 1; period <= Periods; ++period)
      for (std::size_t n = 0; !taken_[at(period)].block && n < blocks_.size(); ++n) {
        CourseBlock& block = blocks_[n];
        const bool has = std::ranges::find(taken_, &block, &Taken::block) != taken_.end();
        CourseClass* found =
            has || !block.elective || grade < block.lowest || grade > block.highest ? nullptr : emptiest(block, period);
        if (found && found->students < 25) taken_[at(period)] = {&block, found};
      }
  }
  void leaveStudyHall() {  // in place of the day's last elective
    for (int period = Periods; period >= 1; --period)
      if (Taken& taken = taken_[at(period)]; taken.block && taken.block->elective) {
        taken = {};
        return;
      }
  }
  std::vector<CourseClass*> classes() const {
    std::vector<CourseClass*> all;
    for (const Taken& t : taken_)
      if (t.block) all.push_back(t.lesson);
    return all;
  }

 private:
  struct Taken {
    CourseBlock* block = nullptr;
    CourseClass* lesson = nullptr;
  };
  static std::size_t at(int period) { return static_cast<std::size_t>(period); }

  static CourseClass* emptiest(CourseBlock& block, int period) {
    CourseClass* best = nullptr;
    for (CourseClass& c : block.classes)
      if (c.period == period && (!best || c.students < best->students)) best = &c;
    return best;
  }

  // Takes the emptiest class that fits. If its period is taken, the other block moves, if it can.
  bool place(CourseBlock* block, std::array<bool, Periods + 1>& tried) {
    std::vector<CourseClass*> choices;
    for (int period = 1; period <= Periods; ++period)
      if (CourseClass* c = emptiest(*block, period)) choices.push_back(c);
    std::ranges::stable_sort(choices, {}, &CourseClass::students);
    for (const bool moving : {false, true})
      for (CourseClass* c : choices) {
        Taken& held = taken_[at(c->period)];
        if (tried[at(c->period)] || (held.block != nullptr) != moving) continue;
        tried[at(c->period)] = true;
        if (moving && !place(held.block, tried)) continue;
        held = {block, c};
        return true;
      }
    return false;
  }

  std::vector<CourseBlock>& blocks_;
  std::array<Taken, Periods + 1> taken_{};
};

// Elementary classes stay together all day.
std::vector<CourseClass*> homeroomClasses(std::vector<CourseBlock>& blocks, const std::vector<std::size_t>& asked,
                                          int n) {
  std::vector<CourseClass*> classes;
  for (const std::size_t block : asked) {
    auto& all = blocks[block].classes;
    classes.push_back(&all[static_cast<std::size_t>(n) % all.size()]);
  }
  return classes;
}

class Marks {
 public:
  Marks(Random& random, int grade) : random_(random), level_(random.from(2, 9) + random.below(6)), grade_(grade) {}

  void give(ScheduleSlot& slot, const NewCoursesStruct& course, TermType section) {
    if (!TermEndsBy(Term::Sem1, section)) return;
    int sum = 0, count = 0;
    for (const auto& [column, heading] : GradeColumnsForTermType(section, course))
      if (column != GradeColumn::Term) {
        const std::uint8_t mark = one();
        gradeIn(slot.first, column) = mark;
        gradeIn(slot.midterm, column) = column == GradeColumn::Exam ? std::uint8_t{0} : one();
        sum += mark;
        ++count;
      }
    if (course.IsTermGrade) slot.first.term = count ? static_cast<std::uint8_t>((sum + count / 2) / count) : one();
    if (grade_ >= 6 && random_.below(150) == 0) slot.first.term = Incomplete;
    for (GradeSet* set : {&slot.first, &slot.midterm})
      if (random_.percent(35))
        set->comment[2] = static_cast<std::uint8_t>(level_ >= B ? random_.from(1, 5) : random_.from(3, 10));
  }
  double average() const { return std::clamp((level_ - 1) / 3.0, 0.8, 4.0); }  // as points

 private:
  std::uint8_t one() {
    const int mark = std::clamp(level_ + random_.from(-1, 1) + random_.from(-1, 1), int{F}, int{APlus});
    if (grade_ >= 6) return static_cast<std::uint8_t>(mark);
    return static_cast<std::uint8_t>(Outstanding + (mark >= 12 ? 0 : mark >= 4 ? 1 : 2));
  }
  Random& random_;
  int level_;  // the usual grade number
  int grade_;
};

void bringCredits(StuSchedGradesRec& schedule, Random& random, int grade, double average) {
  if (grade < 10) return;
  schedule.attempted = static_cast<float>(7 * (grade - 9));
  schedule.earned = schedule.attempted - (average < 2 ? static_cast<float>(random.from(0, 3)) / 2 : 0);
  schedule.gradePoints = static_cast<float>(Num_RoundDecimals(schedule.attempted * average, 3));
}
}  // namespace

static bool addSchedules(Sample& sample) {
  SqlErrorList& e = sample.errors;
  SchedGradesByStuRefNum schedules;
  std::vector<std::vector<std::int64_t>> advisees(100);
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    if (!LoadCourseData()) return false;
    auto& [blocks, requests] = sample.courses[school.number];
    std::array<int, 13> count{};
    for (std::size_t n = 1; n < sample.students.size(); ++n) {
      StudentsRow& student = sample.students[n];
      if (student.DbBuildingNumber != school.number) continue;
      std::vector<CourseClass*> classes;
      if (student.Grade < 6) {
        classes = homeroomClasses(blocks, requests[n], count[student.Grade]++);
      } else {
        DayPlan plan(blocks, requests[n]);
        plan.fill(student.Grade);
        for (const int every : {StudyHallEvery, SecondStudyHallEvery})
          if (n % every == 0) plan.leaveStudyHall();
        classes = plan.classes();
      }
      StuSchedGradesRec& schedule = schedules[student.StuRefNum];
      Marks marks(sample.random, student.Grade);
      const bool graded = sample.stays[n].first < EndOfSemester && sample.stays[n].last >= EndOfSemester;
      for (std::size_t slot = 0; CourseClass * c : classes) {
        ++c->students;
        c->members += student.IsMember;
        for (const auto [course, section] : c->sections) {
          schedule.slots[slot] = {.course = course, .section = section};
          if (graded)
            marks.give(schedule.slots[slot], allCourses[static_cast<std::size_t>(course)],
                       GetSectionTermCode(course, section));
          ++slot;
        }
      }
      bringCredits(schedule, sample.random, student.Grade, marks.average());
      if (classes.empty()) continue;
      student.Homeroom = static_cast<std::uint8_t>(classes[0]->teacher);
      advisees[student.Homeroom].push_back(student.StuRefNum);
    }
  }
  AllOrNothing writing;
  if (!SqlSucceeded(SqlInsertStudents_ScheduleGrades(e, schedules))) return false;
  const std::int16_t homeroom[] = {StudentsTable.id("Homeroom")};
  for (std::size_t teacher = 1; teacher < advisees.size(); ++teacher) {
    StudentsRow row;
    row.Homeroom = static_cast<std::uint8_t>(teacher);
    if (!SqlSucceeded(StudentsTable.update(
            e, row, StudentsTable.isAny(StudentsTable.id("StuRefNum"), advisees[teacher]), homeroom)))
      return false;
  }
  return SqlSucceeded(writing.commit(e));
}

const SampleStep step{"schedules", {"courses"}, addSchedules};
