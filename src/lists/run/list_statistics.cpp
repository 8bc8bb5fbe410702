#include "lists/run/list_statistics.h"

#include <algorithm>
#include <numeric>

namespace {
ListStatLine lineOf(std::string label, std::vector<double> values) {
  if (values.empty()) return {std::move(label)};
  std::ranges::sort(values);
  const std::size_t count = values.size();
  return {std::move(label), values.front(), values.back(),
          std::accumulate(values.begin(), values.end(), 0.) / static_cast<double>(count),
          (values[(count - 1) / 2] + values[count / 2]) / 2};
}

std::vector<double> figuresOf(const ListRun& run, double ListStudent::*figure) {
  std::vector<double> values;
  for (int n = 0; n < run.size(); ++n)
    if (run[n].row.isFirstRow) values.push_back(run[n].student.*figure);
  return values;
}

std::vector<double> scoresOf(const ListRun& run, std::size_t slot) {
  std::vector<double> values;
  for (int n = 0; n < run.size(); ++n)
    if (const auto score = LeadingNumber(run[n].test(slot).score); score && run[n].row.isFirstEntry[slot])
      values.push_back(*score);
  return values;
}
}  // namespace

std::vector<ListStatLine> ListStats_Summarise(const ListDefinition& list, const ListRun& run) {
  std::vector<ListStatLine> lines;
  std::size_t slot = 0;
  for (const ListCriterion& criterion : list.criteria) {
    if (const auto* test = std::get_if<TestScoreCriterion>(&criterion.value); test && slot < ListTestSlots) {
      lines.push_back(lineOf(Fmt("Test %zu: %s", slot + 1, test->testName().c_str()), scoresOf(run, slot)));
      ++slot;
    }
    if (criterion.field == FieldId::DaysAbsent)
      lines.push_back(lineOf("Days Absent", figuresOf(run, &ListStudent::daysAbsent)));
    if (criterion.field == FieldId::TimesTardy)
      lines.push_back(lineOf("Times Tardy", figuresOf(run, &ListStudent::timesTardy)));
    if (criterion.field == FieldId::Gpa) lines.push_back(lineOf("GPA", figuresOf(run, &ListStudent::gpa)));
  }
  return lines;
}
