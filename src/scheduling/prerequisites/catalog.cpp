#include "scheduling/prerequisites/catalog.h"

#include <algorithm>
#include <tuple>

#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "scheduling/course_columns.h"
#include "scheduling/prerequisites/definitions.h"
#include "session/rights.h"

namespace {
using scheduling::CourseNameOf;
constexpr const char* Title = "Prerequisites Catalog";

struct Entry {
  int course, group;
  Prerequisite needed;
  std::string name;
};
using Row = const Entry&;

// clang-format off
const std::vector<ListColumn<Entry>> fileColumns{
    {.title = "Course#",            .text = [](Row row) { return std::to_string(row.course); }},
    {.title = "Course Name",        .text = [](Row row) { return CourseNameOf(row.course); }},
    {.title = "Group#",             .text = [](Row row) { return std::to_string(row.group); }},
    {.title = "Prereq Course#",     .text = [](Row row) { return std::to_string(row.needed.course); }},
    {.title = "Prereq Course Year", .text = [](Row row) { return TranscriptYearText(row.needed.year); }},
    {.title = "Prereq Course Name", .text = [](Row row) { return row.name; }}};
// clang-format on

std::vector<Entry> entriesOf(PrerequisiteSet groups, const TranscriptTables& tables) {
  std::ranges::stable_sort(groups, {}, [](const PrerequisiteGroup& group) {
    return std::tuple(Str_UpperCopy(CourseNameOf(group.course)), group.course, group.number);
  });
  std::vector<Entry> entries;
  for (const PrerequisiteGroup& group : groups)
    for (const Prerequisite& needed : group.entries) {
      const TranscriptCourse* course = tables.course(needed.year, needed.course);
      entries.push_back({group.course, group.number, needed, course ? course->CourseName.str() : "???"});
    }
  return entries;
}

void addCourse(Report& report, std::span<const Entry> entries) {
  const int course = entries.front().course;
  report.heading(Fmt("%d  %s", course, CourseNameOf(course).c_str()));
  for (int group = -1; Row entry : entries) {
    if (entry.group != group) report.line({Fmt("Group %d - must have at least one of these", entry.group), 8});
    group = entry.group;
    report.line({{std::to_string(entry.needed.course), 17, Align::Right},
                 {TranscriptYearText(entry.needed.year), 21},
                 {entry.name, 29}});
  }
  report.gap();
}
}  // namespace

void RunPrerequisitesCatalog() {
  if (!MayRead(Right::Schedules) || !LoadCourseData()) return;
  const auto groups = LoadPrerequisites();
  const auto tables = groups ? TranscriptTables::loadForStudents() : std::nullopt;
  if (!tables) return;
  const std::vector<Entry> entries = entriesOf(*groups, *tables);
  Report report(
      {.name = Title, .textFile = [&] { WriteTextFile(fileColumns, entries, Title, "\r", IoErrorCreatingTextFile); }});
  if (entries.empty()) report.line({"No course prerequisites have been defined for this school year.", 14});
  for (const auto ofCourse : Groups_Of(entries, &Entry::course)) report.together([&] { addCourse(report, ofCourse); });
  report.preview();
}
