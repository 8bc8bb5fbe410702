#include "scheduling/aid/aid_units.h"

#include <algorithm>
#include <array>
#include <bit>
#include <map>
#include <tuple>

#include "platform/alerts.h"
#include "scheduling/engine/section_masks.h"

namespace scheduling {
namespace {
constexpr const char* Inconsistent =
    "has a section with inconsistent constraints.  Please use Edit Course Data to fix such sections.";

void tellOf(const char* kind, int course, const char* fault) {
  WarningBox(Fmt("At least one %s (#%d %s) %s", kind, course, allCourses[course].CourseName.c_str(), fault));
}

bool everyYearSection(bool (*isSound)(int course, const CourseSectionRec&), const char* fault) {
  for (int course = 1; course < CourseCount; ++course)
    for (const CourseSectionRec& section : allCourses[course].Sections)
      if (IsYearLongCourse(allCourses[course]) && section.IsInUse && !isSound(course, section)) {
        tellOf("year course", course, fault);
        return false;
      }
  return true;
}

bool hasTermOfItsCourse(int course, const CourseSectionRec& section) {
  return section.TermCode == CourseTermTypeOfPeriod(course, TermOrdinalInFamily(section.TermCode));
}
bool isEligibleForItsTermAlone(int, const CourseSectionRec& section) {
  return section.EligibleTerms == 1 << TermOrdinalInFamily(section.TermCode);
}

struct CourseToPlace {
  std::vector<int> sections;
  std::array<int, 4> byPart{};                        // how many, by partOfTerm
  std::map<std::pair<EligibleTime, int>, int> kinds;  // how many have this time and this number of eligible terms
};

std::optional<CourseToPlace> sectionsToPlace(int course, TimeFrame frame) {
  CourseToPlace found;
  const bool isYearLong = IsYearLongCourse(allCourses[course]);
  for (int section = 1; section <= SectionsOfACourse; ++section) {
    if (!SectionInUse(course, section) || SectionInUse(course, section)->SectionID != section) continue;
    const TermType term = GetSectionTermCode(course, section);
    const bool reachesIntoSemester2 = frame == Semester2Only && isYearLong && term == Term::Tri2;
    if (!TermInTimeFrame(frame, term) && !reachesIntoSemester2) continue;
    const int terms = static_cast<int>(eligibleTermsIn(frame, course, section).size());
    if (terms == 0 && !isYearLong) return {};
    found.sections.push_back(section);
    ++found.byPart[partOfTerm(course, term)];
    ++found.kinds[{eligibleTimeOf(course, section), terms}];
  }
  return found;
}

// A section's risk of a conflict with one other course at this time. More sections and terms there lower it.
int riskWith(const CourseToPlace& other, int together, EligibleTime time) {
  int risk = 0;
  for (const auto& [kind, sections] : other.kinds)
    for (const int alike : other.byPart)
      if (alike > 0 && kind.first.canMeet(time))
        risk += sections * (together * 100 / alike / alike / std::max(kind.second, 1));
  return risk;
}

SchedAidUnit unitOf(int course, int section, const std::map<int, CourseToPlace>& courses, const CoRequests& requests,
                    TimeFrame frame) {
  SchedAidUnit unit{course, section,
                    courses.at(course).byPart[partOfTerm(course, GetSectionTermCode(course, section))]};
  const EligibleTime time = eligibleTimeOf(course, section);
  for (const auto& [number, other] : courses)
    if (const int together = requests.together(course, number); together > 0 && number != course)
      unit.score += riskWith(other, together, time);
  const int terms = static_cast<int>(eligibleTermsIn(frame, course, section).size());
  if (terms > 0) unit.score = unit.score / unit.alike / unit.alike / terms;
  unit.isFullyConstrained = terms == 1 && std::has_single_bit(GetSectionEligiblePeriods(course, section));
  return unit;
}
}  // namespace

std::vector<TermType> eligibleTermsIn(TimeFrame frame, int course, int section) {
  std::vector<TermType> terms = GetSectionEligibleTermTypes(course, section);
  std::erase_if(terms, [frame](TermType term) { return term == Term::None || !TermInTimeFrame(frame, term); });
  return terms;
}

bool SchedulingAid_CheckYearCourses() {
  return everyYearSection(
             hasTermOfItsCourse,
             "has a section with an undetermined term.  Please use the Course Data List -> Scheduling Info "
             "to find and fix such sections.") &&
         everyYearSection(isEligibleForItsTermAlone, Inconsistent);
}

std::optional<std::vector<SchedAidUnit>> SchedulingAid_BuildUnits(const CoRequests& requests, TimeFrame frame) {
  std::map<int, CourseToPlace> courses;
  for (int course = 1; course < CourseCount; ++course) {
    if (!requests.isRequested(course)) continue;
    std::optional<CourseToPlace> found = sectionsToPlace(course, frame);
    if (!found) {
      tellOf("course", course, Inconsistent);
      return {};
    }
    courses[course] = std::move(*found);
  }
  std::vector<SchedAidUnit> units;
  for (const auto& [course, toPlace] : courses)
    for (const int section : toPlace.sections) units.push_back(unitOf(course, section, courses, requests, frame));
  std::ranges::stable_sort(units, {},
                           [](const SchedAidUnit& unit) { return std::pair(!unit.isFullyConstrained, -unit.score); });
  return units;
}
}  // namespace scheduling
