#include "scheduling/engine/section_masks.h"

#include <algorithm>
#include <map>
#include <set>

#include "session/admin_info.h"

namespace scheduling {
namespace {
constexpr int LongestBlock = 8;

std::uint16_t periodsFrom(int first, int last) {
  return static_cast<std::uint16_t>((0xFFFF >> first) & ~(0x7FFF >> last));
}

Choice choiceOf(int course, int section, TermType term, int period) {
  Choice choice{.section = section,
                .period = period,
                .term = term,
                .capacity = GetSectionCapacity(course, section).value_or(0),
                .twelfths = IsWholeYear(term) ? std::uint16_t{0} : TermMask(term),
                .periods = periodsFrom(period, period + allCourses[course].BlockLength),
                .days = GetSectionDaysMet(course, section)};
  const std::uint32_t counted = choice.periods & periodsFrom(1, LastPeriodNumber);
  if (choice.twelfths & TermMask(Term::Sem1)) choice.halves |= counted << 16;
  if (choice.twelfths & TermMask(Term::Sem2)) choice.halves |= counted;
  return choice;
}

// One bit of each group of bits that all these masks have or lack together.
std::vector<std::uint16_t> distinctBits(const std::set<std::uint16_t>& masks) {
  std::set<std::vector<bool>> seen{std::vector<bool>(masks.size())};
  std::vector<std::uint16_t> bits;
  for (std::uint16_t bit = 0x8000; bit != 0; bit >>= 1) {
    std::vector<bool> holders;
    for (const std::uint16_t mask : masks) holders.push_back(mask & bit);
    if (seen.insert(holders).second) bits.push_back(bit);
  }
  return bits;
}
}  // namespace

int partOfTerm(int course, TermType term) {
  if (IsYearCourse(course)) return term == Term::Sem2 ? 2 : 1;
  if (IsYrTriCourse(course)) return term == Term::Tri2 ? 2 : term == Term::Tri3 ? 3 : 1;
  return 1;
}

SectionMasks::SectionMasks(TimeFrame frame) : frame_(frame) {
  for (int course = 1; course < CourseCount; ++course) addSections(course);
  numberCells();
}

void SectionMasks::addSections(int number) {
  if (allCourses[number].BlockLength > LongestBlock) allCourses[number].BlockLength = 0;
  Course& course = courses_[number];
  std::map<std::array<int, 3>, int> times;
  for (const int section : ListActiveSectionsSorted(number)) {
    const std::optional<int> term = GetSectionTerm(number, section), period = GetSectionPeriod(number, section);
    if (term) course.terms |= 1U << *term;
    if (!term || !period || *period > LastPeriodNumber) continue;
    Choice& choice = course.choices.emplace_back(choiceOf(number, section, *term, *period));
    choice.time = times.try_emplace({*term, *period, choice.days}, times.size()).first->second;
    if (!inFrame(choice)) continue;
    ++course.offered[0];
    ++course.offered[partOfTerm(number, *term)];
  }
}

// Blocks that meet after the last period meet in that one too, so later periods need no cells.
void SectionMasks::numberCells() {
  std::set<std::uint16_t> terms, periods, days;
  for (const Course& course : courses_)
    for (const Choice& choice : course.choices) {
      terms.insert(choice.twelfths);
      periods.insert(choice.periods & periodsFrom(0, LastPeriodNumber));
      days.insert(choice.days);
    }
  const std::vector<std::uint16_t> termBits = distinctBits(terms), periodBits = distinctBits(periods),
                                   dayBits = distinctBits(days);
  for (Course& course : courses_)
    for (Choice& choice : course.choices) {
      int cell = 0;
      for (const std::uint16_t term : termBits)
        for (const std::uint16_t period : periodBits)
          for (const std::uint16_t day : dayBits) {
            if (choice.twelfths & term && choice.periods & period && choice.days & day)
              choice.cells.word[cell / 64] |= std::uint64_t{1} << cell % 64;
            ++cell;
          }
      choice.cellWords = (cell + 63) / 64;
    }
}

bool SectionMasks::inFrame(const Choice& choice) const {
  return frame_ == EntireYear || (choice.twelfths != 0 && TermInTimeFrame(frame_, choice.term));
}

const Choice* SectionMasks::find(int course, int section) const {
  if (!IsCourseNumber(course)) return nullptr;
  const auto found = std::ranges::find(courses_[course].choices, section, &Choice::section);
  return found == courses_[course].choices.end() ? nullptr : &*found;
}

void SectionMasks::takeSeat(int course, int section) {
  if (const Choice* choice = find(course, section)) ++courses_[course].choices[choice - of(course).data()].load;
}
}  // namespace scheduling
