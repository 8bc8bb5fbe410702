#include "lists/definition/criterion_texts.h"

#include <algorithm>

#include "lists/definition/settings_text.h"
#include "session/admin_info.h"
#include "session/codes/iowa_codes.h"
#include "session/course_table.h"

namespace {
const char* wordOf(int choice, const std::array<const char*, 3>& words) {
  return choice >= 1 && choice <= 3 ? words[static_cast<std::size_t>(choice - 1)] : "";
}

std::string nameInHeadings(const ListField& field) {
  return field.id == FieldId::Advisor || field.id == FieldId::Name ? field.name : field.displayName();
}

std::string activeStatusText(const ListDefinition& list) {
  const int choice = std::max(list.activeStatus(), 1);
  return std::string("Active Status: ") + ActiveStatusChoices[static_cast<std::size_t>(choice - 1)].text;
}

const char* daysWord(int field) { return field == FieldId::DaysAbsent ? "Absent" : "Tardy"; }

std::string countText(const DaysCountCriterion& days) {
  return Fmt("%s%s %s", days.comparison == DaysCountCriterion::AtMost ? "<=" : ">=", days.howMany.c_str(),
             wordOf(days.excused, {"Excused", "Unexcused", "Exc/Unexc"}));
}

std::string scoresText(const TestScoreCriterion& test) {
  return test.rule == ScoreRange::AtLeast ? Fmt(">=%.1f", test.atLeast) : Fmt("%.1f-%.1f", test.from, test.to);
}

std::string gpaRangeText(const GpaCriterion& gpa) {
  return gpa.rule == ScoreRange::AtLeast ? Fmt(" At Least %0.3f", gpa.atLeast)
                                         : Fmt(" From %0.3f To %0.3f", gpa.from, gpa.to);
}

std::size_t termOf(const GpaCriterion& gpa) {
  return static_cast<std::size_t>(GradingPeriodToTermType(gpa.markingSystem, gpa.period));
}

std::string activitiesText(const ChosenActivities& chosen, const ActivityDefs& activities, std::size_t mostNamed) {
  if (chosen.ids.empty()) return "Activities: No activities selected";
  if (chosen.ids.size() > mostNamed) return Fmt("Activities: %zu activities selected", chosen.ids.size());
  std::string names;
  for (const std::string& id : chosen.ids) {
    const std::string name = activities.nameOf(id);
    Str_AppendTo(names, " and ", name.empty() ? "Unknown activity" : name);
  }
  return "Activities: " + names;
}

std::string sectionsText(const CourseSectionSelection& chosen, std::string (*one)(int course, int section)) {
  const auto& sections = chosen.sections;
  if (sections.empty()) return "Course Sections: No course sections selected";
  if (sections.size() > 1) return Fmt("Course Sections: %zu course sections selected", sections.size());
  return "Course Sections: " + one(sections[0].course, sections[0].section);
}

std::string sectionWithTeacher(int course, int section) {
  if (!SectionInUse(course, section)) return "Unknown course section";
  const TermType term = GetSectionTermCode(course, section);
  return Fmt("%d  %s P%s %s", course, term ? TermShortNames[static_cast<std::size_t>(term)] : "",
             FormatSectionPeriod(course, section).c_str(), GetSectionTeacherName(course, section).c_str());
}

std::string chosenName(const ListField& field, const ChosenCode& chosen) {
  const lists::FieldChoice* choice = field.value.choiceAt(chosen.position);
  return choice ? choice->name : "";
}

const char* removalLabel(int field) {
  if (field == FieldId::RemovalReason) return "Removals Reason: ";
  return field == FieldId::RemovalType ? "Removals Type: " : "Removals Weapon: ";
}

struct RowText {
  const ListField& field;
  const ListDefinition& list;
  const ActivityDefs& activities;

  std::string operator()(const Bounds& bounds) const {
    if (field.id == FieldId::ActiveStatus) return activeStatusText(list);
    if (field.id == FieldId::EnrollmentStatus) return "EnrHist Status as of: " + bounds.from;
    if (field.value.kind == FieldKind::Contains) return field.displayName() + " contains text: " + bounds.from;
    return field.displayName() + " from " + bounds.from + " to " + bounds.to;
  }
  std::string operator()(const ChosenCode& chosen) const {
    return (field.id == FieldId::HealthCategory ? "HHist Category: " : removalLabel(field.id)) +
           chosenName(field, chosen);
  }
  std::string operator()(const DaysCountCriterion& days) const {
    return Fmt("%s: %s Day%d-%d", daysWord(field.id), countText(days).c_str(), days.fromDay, days.toDay);
  }
  std::string operator()(const PeriodAttendanceCriterion& periods) const {
    return Fmt("%s: %s %s Day%d-%d Per:%s Reas:%s", PAList_KindText(periods).c_str(),
               PAList_ComparisonText(periods).c_str(), PAList_ExcusedText(periods).c_str(), periods.FromDay,
               periods.ToDay, PAList_PeriodText(periods).c_str(), PAList_ReasonsText(periods).c_str());
  }
  std::string operator()(const TestScoreCriterion& test) const {
    return Fmt("Test: %s %s-%s, G:%d-%d, S:%s", test.testName().c_str(), SixDigitDate(test.fromDate).c_str(),
               SixDigitDate(test.toDate).c_str(), test.fromGrade, test.toGrade, scoresText(test).c_str());
  }
  std::string operator()(const GpaCriterion& gpa) const {
    const char* term = TermNames[termOf(gpa)];
    const std::string range = gpaRangeText(gpa);
    if (gpa.calculation == GpaCriterion::Term) return Fmt("GPA %s Term Calc, %s", term, range.c_str());
    if (gpa.calculation == GpaCriterion::Year) return Fmt("GPA Year Calc after %s, %s", term, range.c_str());
    return Fmt("GPA Cumulative Calc after %s, %s", term, range.c_str());
  }
  std::string operator()(const ChosenActivities& chosen) const { return activitiesText(chosen, activities, 1); }
  std::string operator()(const CourseSectionSelection& chosen) const {
    return sectionsText(chosen, sectionWithTeacher);
  }
};

std::string reasonsText(const PeriodAttendanceCriterion& periods) {
  const auto& reasons = periods.Reasons;
  const auto count = std::ranges::count(reasons, true);
  if (count == 0) return "";
  if (count == std::ssize(reasons)) return "All Reasons";
  if (count > 1) return "Reasons:" + PAList_ReasonsText(periods);
  const auto only = static_cast<std::size_t>(std::ranges::find(reasons, true) - reasons.begin());
  return "Reason: " + CurrentAdminInfo->ReasonTexts[only].str();
}

struct Heading {
  const ListField& field;
  const ListDefinition& list;
  const ActivityDefs& activities;
  const SchoolCalendar& calendar;
  int& tests;

  std::string daysText(int one, int other) const {
    const auto [first, last] = std::minmax(one, other);
    const auto day = [&](int n) { return std::to_string(n) + (calendar.date(n) ? " " + calendar.text(n, 3) : ""); };
    return "Day# " + day(first) + " through day# " + day(last);
  }

  CriterionHeading operator()(const Bounds& bounds) const {
    const KeyRange range = field.range(bounds.from, bounds.to);
    const std::string between = " from " + range.fromText() + " to " + range.toText();
    const std::string contains = " contains text '" + bounds.from + "'";
    switch (field.id) {
      case FieldId::ActiveStatus: return {activeStatusText(list)};
      case FieldId::HealthComment: return {"Health History Comment" + contains};
      case FieldId::HealthDate: return {"Health History Date" + between};
      case FieldId::HealthGrade: return {"Health History Grade" + between};
      case FieldId::HealthFieldA: return {"Health History FieldA" + contains};
      case FieldId::HealthFieldB: return {"Health History FieldB" + contains};
      case FieldId::HealthFlagged: return {Fmt("Health History Flagged Records %s", range.holds(1.) ? "Y" : "N")};
      case FieldId::EntryDate: return {"Enrollment History Entry Date" + between};
      case FieldId::ExitDate: return {"Enrollment History Exit Date" + between};
      case FieldId::EnrollmentStatus:
        return {"Enrollment History Status as of " + Date_ToText(CriterionDate(bounds.from).value_or(0), true)};
      case FieldId::RemovalDate: return {"Removals Date" + between};
      default: return {nameInHeadings(field) + between};
    }
  }
  CriterionHeading operator()(const ChosenCode& chosen) const {
    if (field.id == FieldId::HealthCategory) return {"Health History Category: " + chosenName(field, chosen)};
    const bool isWeapon = field.id == FieldId::RemovalWeapon;
    return {removalLabel(field.id) +
            (isWeapon ? WeaponType_IA().desc(WeaponType_IA().at(chosen.position)) : chosenName(field, chosen))};
  }
  CriterionHeading operator()(const DaysCountCriterion& days) const {
    return {Fmt("%s: %s %s", daysWord(field.id), countText(days).c_str(), daysText(days.fromDay, days.toDay).c_str())};
  }
  CriterionHeading operator()(const PeriodAttendanceCriterion& periods) const {
    return {Fmt("Period Attendance %s: %s %s; Period: %s; %s",
                wordOf(periods.Kind, {"Absences", "Tardies", "Absences Or Tardies"}),
                PAList_ComparisonText(periods).c_str(), PAList_ExcusedText(periods).c_str(),
                PAList_PeriodText(periods).c_str(), reasonsText(periods).c_str()),
            daysText(periods.FromDay, periods.ToDay)};
  }
  CriterionHeading operator()(const TestScoreCriterion& test) const {
    return {Fmt("%s%d: %s", field.name.c_str(), ++tests, test.testName().c_str()),
            Fmt("Date: %s-%s, Grade: %d-%d, Score: %s, %s", Date_ToText(test.fromDate).c_str(),
                Date_ToText(test.toDate).c_str(), test.fromGrade, test.toGrade, scoresText(test).c_str(),
                wordOf(test.testsToQuery, {"All Scores", "Best Score", "Most Recent Score"}))};
  }
  CriterionHeading operator()(const GpaCriterion& gpa) const {
    const char* term = TermShortNames[termOf(gpa)];
    const std::string range = gpaRangeText(gpa);
    if (gpa.calculation == GpaCriterion::Term) return {Fmt("GPA %s Term GPA Calculation, %s", term, range.c_str())};
    if (gpa.calculation == GpaCriterion::Year)
      return {Fmt("GPA Year GPA Calculation after %s, %s", term, range.c_str())};
    return {Fmt("GPA Cumulative GPA Calculation after %s, %s", term, range.c_str())};
  }
  CriterionHeading operator()(const ChosenActivities& chosen) const { return {activitiesText(chosen, activities, 2)}; }
  CriterionHeading operator()(const CourseSectionSelection& chosen) const {
    return {sectionsText(chosen, CourseSectionShortText)};
  }
};

std::string withOrder(const std::string& name, const ListSortKey& key) {
  return key.field == FieldId::BirthDate ? name + " - " + BirthDateOrderText(key) : name;
}
}  // namespace

std::string CriterionRowText(const ListCriterion& criterion, const ListDefinition& list, const ListChoices& choices) {
  return std::visit(RowText{choices.fields[criterion.field], list, choices.activities}, criterion.value);
}

std::vector<CriterionHeading> CriterionHeadings(const ListDefinition& list, const ListChoices& choices,
                                                const SchoolCalendar& calendar) {
  std::vector<CriterionHeading> headings;
  int tests = 0;
  for (const ListCriterion& criterion : list.criteria)
    headings.push_back(std::visit(Heading{choices.fields[criterion.field], list, choices.activities, calendar, tests},
                                  criterion.value));
  return headings;
}

std::string SortKeyRowText(const ListSortKey& key, const FieldCatalogue& fields) {
  return withOrder(fields[key.field].displayName(), key);
}

std::string ListSortDescription(const ListSortKey& key, const FieldCatalogue& fields) {
  return withOrder(nameInHeadings(fields[key.field]), key);
}

const char* BirthDateOrderText(const ListSortKey& key) { return key.monthFirst ? "mmddyy" : "yymmdd"; }
