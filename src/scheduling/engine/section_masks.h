#pragma once
// The sections of the course table as the search sees them, for the length of one run.
#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "scheduling/engine/cells.h"
#include "scheduling/engine/time_frame.h"

namespace scheduling {
constexpr std::uint16_t PeriodZero = 0x8000;  // in a mask of periods; later periods follow to the right

struct Choice {
  int section = 0, period = 0;
  TermType term = Term::None;
  int capacity = 0, load = 0;  // capacity 0: no limit
  // When it meets. A section that is itself coded for the whole year has no twelfths, so it never meets another.
  std::uint16_t twelfths = 0, periods = 0, days = 0;
  std::uint32_t halves = 0;  // its periods from 1 on: those of the first half of the year in the upper 16 bits
  int time = 0;              // from 0; the same for all sections of the course with this term, period and days
  int cellWords = 0;         // that the run needs
  Cells<MostCellWords> cells = {};

  bool isFull() const { return capacity > 0 && load >= capacity; }
};

class SectionMasks {
 public:
  explicit SectionMasks(TimeFrame);            // reads allCourses; no seats are taken yet
  SectionMasks(const SectionMasks&) = delete;  // requests point to the choices

  TimeFrame frame() const { return frame_; }
  bool inFrame(const Choice&) const;
  std::span<const Choice> of(int course) const { return courses_[course].choices; }  // of all terms, by term and period
  const Choice* find(int course, int section) const;                                 // null: it can't be chosen
  unsigned termsOf(int course) const { return courses_[course].terms; }  // with active sections: a bit for each
  // How many sections are in the time frame: of the course (part 0), or of one of its semesters or trimesters.
  int offered(int course, int part = 0) const { return courses_[course].offered[part]; }

  void takeSeat(int course, int section);

 private:
  struct Course {
    std::vector<Choice> choices;
    unsigned terms = 0;
    std::array<int, 4> offered{};
  };
  void addSections(int course);
  void numberCells();

  TimeFrame frame_;
  std::vector<Course> courses_{CourseCount};
};

int partOfTerm(int course, TermType);  // 1 to 3 in a course that runs all year; otherwise 1
}  // namespace scheduling
