#include "lists/output/list_output.h"

#include <algorithm>

#include "lists/output/score_tally.h"
#include "platform/print.h"
#include "platform/private_file.h"
#include "reports/file_layout.h"

namespace {
using CellText = std::function<std::string(int row)>;

CellText textsOf(const ListField& field, const ListRun& run) {
  return [&](int row) { return field.text(run[row]); };
}
CellText textsOf(const lists::FieldPart& part, const ListRun& run) {
  return [&](int row) { return part.text(run[row]); };
}

std::size_t slotOf(const ListField& test) { return static_cast<std::size_t>(test.id - FieldId::TestScore); }

std::string testNameOf(const ListField& field, const ListDefinition& list) {
  const auto tests = list.tests();
  return slotOf(field) < tests.size() ? tests[slotOf(field)].testName() : "";
}

ListPageColumn testColumn(const ListField& field, const ListDefinition& list, const ListRun& run) {
  const auto& parts = field.value.parts;
  return {field.width,
          {{Fmt("%zu: %s", slotOf(field) + 1, testNameOf(field, list).c_str()), {}, Align::Right, 19},
           {"", textsOf(parts[0], run), Align::Right, 6},
           {"", textsOf(parts[1], run), Align::Right, 9.5},
           {"", textsOf(parts[2], run), Align::Right, 18}}};
}

// A count for each period, their total, and how many days that is.
ListPageColumn periodColumn(const ListField& field, const ListRun& run) {
  const auto& parts = field.value.parts;
  const std::size_t periods = parts.size() - 2;
  ListPageColumn column{field.width + 6 * static_cast<int>(periods + 1), {}};
  const auto add = [&](std::string heading, CellText text, bool dotForZero) {
    const double at = 5.5 * static_cast<double>(column.cells.size());
    column.cells.push_back({std::move(heading), std::move(text), Align::Right, at, dotForZero});
  };
  for (std::size_t period = 0; period < periods; ++period)
    add(std::to_string(period), textsOf(parts[period], run), true);
  const CellText total = textsOf(parts[periods], run), days = textsOf(parts[periods + 1], run);
  add(
      "Tot", [=](int row) { return Num_FromText(total(row)) ? total(row) : ""; }, false);
  add(
      "Days", [=](int row) { return Num_FromText(total(row)) ? days(row) : "."; }, false);
  return column;
}

ListPageColumn columnOf(const ListField& field, const ListDefinition& list, const ListRun& run) {
  if (IsTestField(field.id)) return testColumn(field, list, run);
  if (IsPeriodField(field.id)) return periodColumn(field, run);
  ListPageCell cell{IsCustomField(field.id) ? field.name : field.heading, textsOf(field, run)};
  const bool isAmount = IsCustomField(field.id) && field.value.kind == FieldKind::Decimal;
  if (isAmount || field.id == FieldId::StudentID || field.id == FieldId::StuRefNum) {
    cell.align = Align::Right;
    cell.at = isAmount ? field.width : 8;
  }
  return {field.width, {std::move(cell)}, field.id == FieldId::Comment};
}

bool namesDays(const ListCriterion& criterion) {
  return std::holds_alternative<DaysCountCriterion>(criterion.value) || IsPeriodField(criterion.field);
}
}  // namespace

ListPage StudentListPage(const ListDefinition& list, const ListChoices& choices, const ListRun& run,
                         const SchoolCalendar& calendar) {
  ListPage page{.title = "Student Lists",
                .ranges = CriterionHeadings(list, choices, calendar),
                .statistics = ListStats_Summarise(list, run),
                .rows = run.size(),
                .blocks = list.columns,
                .numbered = list.numberItems};
  for (const ListSortKey& key : list.sortKeys) page.sorts.push_back(ListSortDescription(key, choices.fields));
  for (const int id : list.shownFields()) page.columns.push_back(columnOf(choices.fields[id], list, run));
  return page;
}

void PrintList(const ListDefinition& list, const ListRun& run, const ListPage& page) {
  const auto tests = list.tests();
  const bool listsStudents = tests.empty() || std::ranges::any_of(tests, &TestScoreCriterion::includeStudentList);
  if (run.tally()) {
    ReportPage_SetHeader([&] { ListPage_DrawHeader(page); });
    DrawGenderTally(*run.tally());
    if (listsStudents) ReportLine_Next();
  }
  if (listsStudents) ListPage_DrawRows(page);
}

TableText ListTextOutput(const ListDefinition& list, const FieldCatalogue& fields, const ListRun& run) {
  TableText table{.rows = run.size()};
  std::vector<CellText> texts;
  const auto add = [&](std::string heading, CellText text) {
    table.columns.push_back({.title = std::move(heading)});
    texts.push_back(std::move(text));
  };
  if (list.numberItems) add("#", [](int row) { return Fmt("%4d", row + 1); });
  for (const int id : list.shownFields()) {
    const ListField& field = fields[id];
    const std::size_t first = table.columns.size();
    if (field.value.parts.empty()) add(field.heading, textsOf(field, run));
    for (const lists::FieldPart& part : field.value.parts) add(part.heading, textsOf(part, run));
    if (IsTestField(id)) table.columns[first].title += testNameOf(field, list);
  }
  table.text = [texts = std::move(texts)](int row, int column) { return texts[static_cast<std::size_t>(column)](row); };
  return table;
}

void GenerateList(const ListDefinition& list, const ListChoices& choices, const ListRun& run) {
  const auto calendar = std::ranges::any_of(list.criteria, namesDays) ? SchoolCalendar::load() : SchoolCalendar({});
  if (!calendar) return;
  const ListPage page = StudentListPage(list, choices, run, *calendar);
  const Printed printed =
      PrintJob_Preview([&] { PrintList(list, run, page); }, {.textFile = true, .title = page.title});
  const PrivateFiles privately(std::ranges::any_of(list.printFields, [&](int field) {
    return field == FieldId::SocialSecurity || choices.fields[field].right == Right::Passwords;
  }));
  if (printed == Printed::TextFile)
    WriteTextFile(ListTextOutput(list, choices.fields, run), "List TEXT output", "\r\n", {}, ErrorCreatingTextFile);
}
