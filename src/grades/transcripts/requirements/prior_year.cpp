#include "grades/transcripts/requirements/prior_year.h"

#include "grades/transcripts/prior_year_dialog.h"
#include "platform/alerts.h"
#include "reports/result_list.h"
#include "session/session.h"

namespace requirements {
namespace {
constexpr int mostListed = 300;

struct Outcome {
  int imported = 0;
  std::vector<std::string> leftOut;
};

std::optional<GraduationRequirements> askForSource(std::string_view title, int gradYear) {
  const std::optional<int> year = PriorYearDialog(title, gradYear);
  std::optional<GraduationRequirements> source = year ? LoadGradCredReqs(*year) : std::nullopt;
  if (source && !HasSubjectAreas(*source)) source.reset();
  return source;
}

void importArea(const SubjectArea& source, int yearsLater, const TranscriptTables& tables, SubjectArea& target,
                Outcome& outcome) {
  for (std::size_t n = 0; n < source.groups.size(); ++n) {
    CourseGroup moved{.credits = source.groups[n].credits};
    for (const CourseOfYear& of : source.groups[n].courses) {
      const TranscriptCourse* course = tables.course(of.year, of.course);
      if (CourseMatches(tables, of, yearsLater))
        moved.courses.push_back({of.course, of.year + yearsLater});
      else
        outcome.leftOut.push_back(Fmt(
            "%s prior year subgroup %zu:  did not import Course: %d %s from %s.", source.name.c_str(), n + 1, of.course,
            course ? course->CourseName.c_str() : "Unknown Course", TranscriptYearText(of.year).c_str()));
    }
    if (moved.courses.empty()) continue;
    outcome.imported += static_cast<int>(moved.courses.size());
    if (n < target.groups.size())
      target.groups[n] = moved;
    else
      target.groups.push_back(moved);
    target.credits = source.credits;
  }
}

void show(const Outcome& outcome) {
  constexpr char title[] = "Importing Credit Check data from Prior Year";
  std::vector<std::string> listed = outcome.leftOut;
  if (listed.size() > mostListed) {
    listed.resize(mostListed);
    listed.push_back(Fmt("Number of records for this list exceeds %d", mostListed));
  }
  RunResultList({.title = title,
                 .text = "Courses and/or subgroups not imported:",
                 .printedTitle = "  Credit Check Importer: Courses and/or subgroups not imported.",
                 .rows = listed,
                 .none = "All prerequisite records transferred."});
  RunResultList({.title = title,
                 .text = "Summary of Credit Check records transfer:",
                 .printedTitle = "  Summary of Credit Check Import.",
                 .rows = {Fmt("Credit Check course records imported: %d", outcome.imported),
                          Fmt("Number of Credit Check courses NOT imported: %zu", outcome.leftOut.size())}});
}
}  // namespace

bool HasSubjectAreas(const GraduationRequirements& requirements) {
  if (!requirements.areas.empty()) return true;
  Sound_Beep();
  WarningBox(Fmt("Subject Areas have not yet been defined for graduation year %d", requirements.gradYear));
  return false;
}

void SortSubjectAreas(GraduationRequirements& requirements) {
  std::ranges::stable_sort(
      requirements.areas, [](const SubjectArea& a, const SubjectArea& b) { return Str_CompareNoCase(a.id, b.id) < 0; });
}

bool ImportSubjectAreas(GraduationRequirements& target) {
  const std::optional<GraduationRequirements> source = askForSource("Import Subject Areas", target.gradYear);
  if (!source) return false;
  target = {target.gradYear};
  for (const SubjectArea& area : source->areas)
    target.areas.push_back({.id = area.id, .name = area.name, .groups = CourseGroups(area.groups.size())});
  return true;
}

bool ImportGradCredReqs(GraduationRequirements& target, const TranscriptTables& tables) {
  const int year = CurrentSchoolYear;
  const std::string reminder =
      Fmt("Please make sure that your %d-%d (and %d-%d if possible) transcripts are up-to-date.", year, year + 1,
          year + 1, year + 2);
  if (Alert_Question(Alert::YesNo, {reminder}) != Answer::Yes) return false;
  const std::optional<GraduationRequirements> source = askForSource("Import Grad Credit Requirements", target.gradYear);
  if (!source) return false;
  Outcome outcome;
  for (const SubjectArea& area : source->areas)
    if (const auto same = std::ranges::find(target.areas, area.id, &SubjectArea::id); same != target.areas.end())
      importArea(area, target.gradYear - source->gradYear, tables, *same, outcome);
  target.gradCredits = source->gradCredits;
  show(outcome);
  return true;
}
}  // namespace requirements
