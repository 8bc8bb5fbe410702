#include "scheduling/schedules/schedule_edits.h"

#include <algorithm>

#include "scheduling/grading_schemes.h"
#include "scheduling/schedule_slots.h"
#include "session/admin_info.h"
#include "session/course_table.h"

namespace scheduling {
const std::array<GradeHeading, 17> GradeHeaderColumns = {{{"Q1", Term::Qtr1},
                                                          {"Q2", Term::Qtr2},
                                                          {"S1", Term::Sem1},
                                                          {"Q3", Term::Qtr3},
                                                          {"Q4", Term::Qtr4},
                                                          {"S2", Term::Sem2},
                                                          {"Ex", Term::None},
                                                          {"H1", Term::Hex1},
                                                          {"H2", Term::Hex2},
                                                          {"T1", Term::Tri1},
                                                          {"H3", Term::Hex3},
                                                          {"H4", Term::Hex4},
                                                          {"T2", Term::Tri2},
                                                          {"H5", Term::Hex5},
                                                          {"H6", Term::Hex6},
                                                          {"T3", Term::Tri3},
                                                          {"Yr", Term::Year}}};

namespace {
std::optional<GradeColumn> when(bool isOffered, GradeColumn column) {
  return isOffered ? std::optional(column) : std::nullopt;
}

std::optional<GradeColumn> finalGradeUnder(TermType heading, TermType term, const NewCoursesStruct& course) {
  const bool hasYearGrade = IsYearLongCourse(course) && course.IsYearSem1Gr;
  const bool endsYear = term == (course.CourseTermType == Term::Year ? Term::Sem2 : Term::Tri3);
  if (heading == Term::None) return when(!hasYearGrade || endsYear, GradeColumn::Exam);
  if (heading == Term::Year) return when(hasYearGrade && endsYear, GradeColumn::Year);
  if (heading == term) return when(course.IsTermGrade, GradeColumn::Term);
  const bool isGraded[] = {course.IsSubTerm1Gr, course.IsSubTerm2Gr, course.IsSubTerm3Gr};
  const std::span<const TermType> subTerms = subTermsOf(term, course);
  const std::size_t n = std::ranges::find(subTerms, heading) - subTerms.begin();
  return when(n < subTerms.size() && isGraded[n], subTermColumn(n));
}

std::optional<GradeColumn> midtermGradeUnder(TermType heading, TermType term, const NewCoursesStruct& course) {
  for (const HeadedColumn& typed : GradeColumnsForCourse(term, course))
    if (typed.column != GradeColumn::Exam && typed.heading == heading) return typed.column;
  return {};
}
}  // namespace

std::string SectionText(int course, int section, const std::optional<SectionTally>& tally) {
  std::string text = Fmt("%s%s  Per %s  ", IsYearLongCourse(allCourses[course]) ? "Yr " : "",
                         TermNames[GetSectionTerm(course, section).value_or(Term::None)],
                         FormatSectionPeriod(course, section).c_str());
  if (tally)
    text += Fmt("%s %d  ", SectionTally_IsFull(course, section, *tally) ? "Full" : "Enr",
                SectionTally_Get(course, section, *tally));
  return text + Sect_DaysMetToText(course, section) + "  " + GetSectionTeacherName(course, section) + "  " +
         GetSectionRoomName(course, section);
}

std::optional<GradeColumn> GradeUnder(const GradeHeading& heading, const ScheduleSlot& slot, Marks marks) {
  const TermType term = ScheduleLineOf(slot).Term;
  if (!IsGradingPeriod(term)) return {};
  return (marks == Marks::Final ? finalGradeUnder : midtermGradeUnder)(heading.term, term, allCourses[slot.course]);
}

std::optional<int> FindMarkCodeIndex(std::string typed) {
  if (typed.size() < 2) typed.resize(2, ' ');
  const GradeValueTable& grades = CurrentAdminInfo->GradeValues;
  auto found = std::ranges::find_if(grades, [&](const GradeValueRow& g) { return g.Name.view() == typed; });
  if (found == grades.end())
    found = std::ranges::find_if(grades, [&](const GradeValueRow& g) { return !Str_CompareNoCase(g.Name, typed); });
  return found == grades.end() ? std::nullopt : std::optional(static_cast<int>(found - grades.begin()));
}

std::string WhyNoGradeIsTaken() {
  const auto isNamed = [](const GradeValueRow& grade) { return !Str_RemoveBlanks(grade.Name).empty(); };
  if (std::ranges::none_of(CurrentAdminInfo->GradeValues, isNamed))
    return "There are no grades yet. Please enter them in Grades > Utilities > Edit Grade Values.";
  if (std::ranges::none_of(allCourses, IsValidGradingScheme))
    return "No course has a grading scheme yet. Please choose them in Scheduling > Course > Edit Course Data.";
  return "";
}

// A number typed in the list of sections means the period. A no-break space joins other numbers to what precedes them.
static std::string onlyPeriodStandsAlone(std::string text) {
  for (std::size_t n = 1; n < text.size(); ++n)
    if (text[n - 1] == ' ' && text[n] >= '0' && text[n] <= '9' && !text.substr(0, n).ends_with("Per "))
      text[n - 1] = '\xA0';
  return text;
}

std::vector<SlotChoice> SectionChoices(const ScheduleSlot& slot, const std::optional<SectionTally>& tally) {
  std::vector<SlotChoice> choices = {{" -", 0}};
  for (const int section : ListActiveSectionsSorted(slot.course))
    choices.push_back({onlyPeriodStandsAlone(SectionText(slot.course, section, tally)), section});
  return choices;
}

std::vector<SlotChoice> LockChoices(const ScheduleSlot& slot) {
  std::vector<SlotChoice> choices = {{" -", 0}};
  const SectionsByTerm sections = CountSectionsByTerm(slot.course);
  for (TermType term = Term::Year; term <= Term::YrTri; ++term)
    if (sections[term] > 0) choices.push_back({Fmt("Any %s", TermNames[term]), term});
  if (IsSectionActive(slot.course, slot.section)) choices.push_back({"Lock Section", LockedIntoSection});
  return choices;
}

void ApplySectionChoice(ScheduleSlot& slot, int section) {
  if (section == 0 || slot.sectionLock != LockedIntoSection) slot.sectionLock = 0;
  slot.section = section;
}

void SetSlotCourse(ScheduleSlot& slot, int course) {
  if (course == slot.course) return;
  if (course == 0 || slot.course == 0) slot = {};
  slot.course = course;
  slot.section = slot.sectionLock = 0;
}

bool GradesMoveWith(const ScheduleSlot& slot, const ScheduleSlot& changed) {
  return changed.course != slot.course || ScheduleLineOf(changed).Term != ScheduleLineOf(slot).Term;
}

ScheduleSlot SlotForSection(int course, int section) {
  ScheduleSlot slot{.course = static_cast<std::int16_t>(course), .section = static_cast<std::uint8_t>(section)};
  if (IsYearLongCourse(allCourses[course])) slot.sectionLock = ScheduleLineOf(slot).Term;
  return slot;
}

std::vector<int> SlotsEndingTermGroups(const StuSchedGradesRec& schedule, const std::vector<int>& slots) {
  std::vector<int> ends;
  for (std::size_t row = 0; row + 1 < slots.size(); ++row) {
    const TermType term = ScheduleLineOf(schedule.slots[slots[row]]).Term,
                   next = ScheduleLineOf(schedule.slots[slots[row + 1]]).Term;
    if (term != Term::None && (next == Term::None || ScheduleTermGroupDiffers(term, next))) ends.push_back(slots[row]);
  }
  return ends;
}
}  // namespace scheduling
