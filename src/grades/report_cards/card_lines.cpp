#include "grades/report_cards/card_lines.h"

#include <algorithm>

#include "grades/comments/teacher_comments.h"
#include "grades/report_cards/ending_days.h"
#include "grades/vocabulary/grade_values.h"
#include "session/course_table.h"
#include "session/district_rules.h"

namespace {
constexpr GradeColumn SubTerm1 = GradeColumn::SubTerm1, SubTerm2 = GradeColumn::SubTerm2,
                      SubTerm3 = GradeColumn::SubTerm3, Exam = GradeColumn::Exam, TermGrade = GradeColumn::Term,
                      YearGrade = GradeColumn::Year;

// clang-format off
// By TermType:                   -  Yr  S1  S2  Q1  Q2  Q3  Q4  T1  T2  T3  H1  H2  H3  H4  H5  H6  YrTri
constexpr int placeOfPeriod[]  = {0,  0,  6, 11,  3,  4,  8,  9,  5,  9, 13,  2,  3,  6,  7, 10, 11, 14};
constexpr int placeOfItsExam[] = {0,  0,  5, 10, 13, 13, 13, 13,  4,  8, 12, 12, 12, 12, 12, 12, 12,  0};
// clang-format on
constexpr int placeOfYearExam = 13;  // after two semesters; after three trimesters it is the last one's

CardGrid gridOf(const NewCoursesStruct& course, TermType section) {
  if (section >= Term::Tri1) return CardGrid::Trimesters;
  return IsSemester(section) && course.IsSubTerm3Gr ? CardGrid::SixWeekSemesters : CardGrid::Quarters;
}

int placeIn(CardGrid grid, TermType period) {
  if (grid != CardGrid::SixWeekSemesters || !IsSixWeeks(period)) return placeOfPeriod[period];
  return period <= Term::Hex3 ? 2 + period - Term::Hex1 : 7 + period - Term::Hex4;
}

bool isGradedOnceAYear(const NewCoursesStruct& course) { return course.IsYearSem1Gr && IsYearLongCourse(course); }

TermType subTermOf(const NewCoursesStruct& course, TermType section, std::size_t n) {
  const std::span<const TermType> parts = subTermsOf(section, course);
  return n < parts.size() && (IsSemester(section) || !course.IsSubTerm3Gr) ? parts[n] : Term::None;
}

// Which of a line's three sections this is.
std::size_t partOfYear(const NewCoursesStruct& course, TermType section) {
  if (course.CourseTermType == Term::Year) return section == Term::Sem1 ? 0 : 1;
  if (course.CourseTermType == Term::YrTri) return section == Term::Tri1 ? 0 : section == Term::Tri2 ? 1 : 2;
  return 0;
}

struct Section {
  ScheduleLine order;
  const ScheduleSlot* slot;  // null: already in a line
  std::size_t part;
};

struct Choice {
  TermType term;
  CardGrades kind;

  bool shows(TermType period) const {
    if (period == Term::None) return false;
    return kind == CardGrades::Final ? TermEndsBy(term, period) : TermEndsWithin(term, period);
  }

  bool lists(const NewCoursesStruct& course, TermType section) const {
    if (kind == CardGrades::Midterm)
      return std::ranges::any_of(std::array{SubTerm1, SubTerm2, SubTerm3, TermGrade, YearGrade},
                                 [&](GradeColumn column) { return shows(periodOf(course, section, column)); });
    for (const GradeColumn column : {SubTerm1, TermGrade, YearGrade})
      if (const TermType first = periodOf(course, section, column)) return shows(first);
    return false;
  }

  void addSection(CardLine& line, const Section& section) const {
    const NewCoursesStruct& course = allCourses[line.course];
    const GradeSet& set = kind == CardGrades::Final ? section.slot->first : section.slot->midterm;
    line.term[section.part] = section.order.Term;
    line.teacher = GetSectionTeacherName(line.course, section.slot->section);
    line.comment = TeacherCommentText(set.comment[TermComment]);
    for (const GradeColumn column : {SubTerm1, SubTerm2, SubTerm3, Exam, TermGrade, YearGrade}) {
      const TermType period = periodOf(course, section.order.Term, column);
      const int place = placeOf(course, section.order.Term, column);
      if (place && (column == Exam ? kind == CardGrades::Final : shows(period)))
        line.grades.push_back({period, place, GradeValueOf(gradeIn(set, column)).Name.str()});
    }
  }
};

std::vector<Section> listedSections(const StuSchedGradesRec& schedule, const Choice& choice) {
  std::vector<Section> sections;
  for (const ScheduleSlot& slot : schedule.slots) {
    if (slot.course == 0 || !IsSectionActive(slot.course, slot.section)) continue;
    const NewCoursesStruct& course = allCourses[slot.course];
    const TermType term = GetSectionTermCode(slot.course, slot.section);
    if (!course.IsReportCard || !choice.lists(course, term)) continue;
    const auto period = static_cast<std::int16_t>(GetSectionPeriod(slot.course, slot.section).value_or(0));
    sections.push_back({{term, slot.course, period, slot.section}, &slot, partOfYear(course, term)});
  }
  std::ranges::stable_sort(sections, ScheduleLineBefore, &Section::order);
  return sections;
}

bool hasSixWeeks(const CardLine& line) {
  const NewCoursesStruct& course = allCourses[line.course];
  return line.grid == CardGrid::Trimesters && std::ranges::any_of(line.term, [&](TermType section) {
           return IsSixWeeks(section) || periodOf(course, section, SubTerm1) || periodOf(course, section, SubTerm2);
         });
}

TextsByPlace withoutUnusedSixWeeks(TextsByPlace headings, CardGrid grid, std::span<const CardLine> lines) {
  if (grid == CardGrid::Trimesters && std::ranges::none_of(lines, hasSixWeeks))
    for (const TermType period : GradingPeriodsThrough(Term::Hex6)) headings[placeOfPeriod[period]].clear();
  return headings;
}
}  // namespace

TermType periodOf(const NewCoursesStruct& course, TermType section, GradeColumn column) {
  if (!IsGradingPeriod(section)) return Term::None;
  switch (column) {
    case SubTerm1: return course.IsSubTerm1Gr ? subTermOf(course, section, 0) : Term::None;
    case SubTerm2: return course.IsSubTerm2Gr ? subTermOf(course, section, 1) : Term::None;
    case SubTerm3: return course.IsSubTerm3Gr ? subTermOf(course, section, 2) : Term::None;
    case TermGrade: return course.IsTermGrade ? section : Term::None;
    case YearGrade: return hasYearGrade(section, course) ? Term::YrTri : Term::None;
    default: return Term::None;
  }
}

int placeOf(const NewCoursesStruct& course, TermType section, GradeColumn column) {
  if (!IsGradingPeriod(section)) return 0;
  if (column != Exam) return placeIn(gridOf(course, section), periodOf(course, section, column));
  if (!isGradedOnceAYear(course)) return placeOfItsExam[section];
  if (!hasYearGrade(section, course)) return 0;
  return section == Term::Sem2 ? placeOfYearExam : placeOfItsExam[section];
}

std::string CardLine::storedName() const { return allCourses[course].CourseName.str(); }

std::string CardLine::printedName() const {
  const std::string name = storedName();
  return District_HidesStarOfCourse() && name.starts_with('*') ? name.substr(1) : name;
}

TextsByPlace CardLine::byPlace() const {
  TextsByPlace texts;
  for (const CardGrade& grade : grades) texts[grade.place] = grade.name;
  return texts;
}

std::vector<CardLine> cardLines(const StuSchedGradesRec& schedule, TermType term, CardGrades kind) {
  const Choice choice{term, kind};
  std::vector<Section> sections = listedSections(schedule, choice);
  std::vector<CardLine> lines;
  for (auto first = sections.begin(); first != sections.end(); ++first) {
    if (!first->slot) continue;
    const int course = first->order.Course;
    CardLine& line =
        lines.emplace_back(CardLine{.course = course, .grid = gridOf(allCourses[course], first->order.Term)});
    for (std::size_t part = 0; part < line.term.size(); ++part) {
      const auto found = std::find_if(first, sections.end(), [&](const Section& section) {
        return section.slot && section.order.Course == course && section.part == part;
      });
      if (found == sections.end()) continue;
      choice.addSection(line, *found);
      found->slot = nullptr;
    }
  }
  return lines;
}

std::vector<const CardLine*> linesOfGrid(std::span<const CardLine> lines, CardGrid grid) {
  std::vector<const CardLine*> found;
  for (const CardLine& line : lines)
    if (line.grid == grid) found.push_back(&line);
  return found;
}

TextsByPlace cardHeadings(CardGrid grid, std::span<const CardLine> lines) {
  static const std::vector<int> places[] = {{3, 4, 5, 6, 8, 9, 10, 11, 13, 14},
                                            {2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14},
                                            {2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 13, 14}};
  const auto line = static_cast<std::size_t>(grid);
  TextsByPlace headings;
  for (std::size_t n = 0; const int place : places[line])
    headings[place] = CurrentAdminInfo->ReportCardHeaderSeries[line][n++].str();
  return withoutUnusedSixWeeks(std::move(headings), grid, lines);
}

TextsByPlace midtermHeadings(CardGrid grid, std::span<const CardLine> lines) {
  TextsByPlace headings;
  const auto name = [&](TermType last) {
    for (const TermType period : GradingPeriodsThrough(last)) headings[placeIn(grid, period)] = TermShortNames[period];
  };
  name(grid == CardGrid::Trimesters ? Term::Tri3 : Term::Sem2);
  if (grid != CardGrid::Trimesters && District_GradesMidtermsBySemester()) {
    if (District_NamesMidtermsPR()) headings[placeOfPeriod[Term::Sem1]] = headings[placeOfPeriod[Term::Sem2]] = "PR";
    return headings;
  }
  name(grid == CardGrid::Quarters ? Term::Qtr4 : Term::Hex6);
  headings[LastGradePlace] = "Yr";
  return withoutUnusedSixWeeks(std::move(headings), grid, lines);
}
