#include "standards/editors/editor_kinds.h"

#include <algorithm>

#include "platform/alerts.h"
#include "session/codes/test_codes.h"

namespace standards {
namespace {
using enum SBKind;
using Column = ListColumn<SBDefinition>;

Column idColumn(SBKind kind, const char* title = "ID") {
  return {title, 8, Align::Left, [kind](const SBDefinition& d) { return (d.key.*SBKind_Id(kind)).str(); }};
}

Column textColumn(const char* title) {
  return {title, 0, Align::Left, [](const SBDefinition& d) { return d.text.str(); }};
}

std::string cutoffOf(const SBDefinition& symbol) { return std::to_string(symbol.cutoff); }

std::string testCategoryOf(const SBDefinition& instance) {
  if (instance.testId.empty()) return "";
  const auto family = std::ranges::find(TestFamilies, instance.testId.view().substr(0, 4), &TestFamilyEntry::code);
  return family == TestFamilies.end() ? "Unknown Test Category" : family->name;
}
}  // namespace

const EditorKind& editorKindOf(SBKind kind) {
  static const EditorKind kinds[] = {
      // in the order of SBKind
      {.title = "Edit Subject Areas",
       .sizeSlot = 34,
       .parents = {},
       .columns = {idColumn(SubjectArea), textColumn("Subject Area")},
       .noun = "subject area",
       .idNoun = "subject",
       .taken = "This subject area ID is already in use.",
       .anyCase = true,
       .form = 301,
       .longestText = 35,
       .captionNoun = "Subject Area"},
      {.title = "Edit Standards",
       .sizeSlot = 35,
       .parents = {SubjectArea},
       .columns = {idColumn(Standard), textColumn("Standard")},
       .noun = "standard",
       .idNoun = "standard",
       .taken = "This standard ID is already in use.",
       .form = 391,
       .longestText = 255,
       .captionNoun = "Standard"},
      {.title = "Edit Standard Instances",
       .sizeSlot = 40,
       .parents = {SubjectArea, Standard},
       .columns = {idColumn(StandardInstance, "Grade/Course"), textColumn("Instance Text")},
       .noun = "instance",
       .idNoun = "instance",
       .taken = "This standard instance already exists.",
       .onlyResults = true},
      {.title = "Edit Benchmark Groups",
       .sizeSlot = 37,
       .parents = {},
       .columns = {idColumn(BenchmarkGroup), textColumn("Benchmark Group Name")},
       .noun = "benchmark group",
       .idNoun = "benchmark group",
       .taken = "This benchmark group ID is already in use.",
       .anyCase = true,
       .form = 391,
       .longestText = 100,
       .captionNoun = "Benchmark Group"},
      {.title = "Edit Benchmarks",
       .sizeSlot = 36,
       .parents = {SubjectArea, Standard, BenchmarkGroup},
       .columns = {idColumn(Benchmark), textColumn("Benchmark")},
       .noun = "benchmark",
       .idNoun = "benchmark",
       .taken = "This benchmark ID is already in use.",
       .form = 391,
       .longestText = 255,
       .captionNoun = "Benchmark"},
      {.title = "Edit Benchmark Instances",
       .sizeSlot = 38,
       .parents = {SubjectArea, Standard, BenchmarkGroup, Benchmark},
       .columns = {idColumn(BenchmarkInstance, "Grade/Course"),
                   textColumn("Instance Text"),
                   {"Attached Test", 22, Align::Left, testCategoryOf}},
       .noun = "instance",
       .idNoun = "instance",
       .taken = "This benchmark instance already exists.",
       .onlyResults = true},
      {.title = "Edit Result Symbols and Cutoffs",
       .sizeSlot = 43,
       .parents = {SubjectArea},
       .columns = {idColumn(ResultDef), textColumn("Name"), {"Cutoff", 8, Align::Right, cutoffOf}},
       .noun = "result",
       .idNoun = "result",
       .taken = "This result ID is already in use.",
       .anyCase = true,
       .onlyResults = true,
       .form = 416,
       .longestText = 20,
       .captionNoun = "Result"}};
  return kinds[static_cast<std::size_t>(kind)];
}
}  // namespace standards
