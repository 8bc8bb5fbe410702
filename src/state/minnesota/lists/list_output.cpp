#include "state/minnesota/lists/list_output.h"

#include <algorithm>

#include "lists/output/list_page.h"
#include "platform/dialogs.h"
#include "platform/print.h"
#include "platform/private_file.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/school_calendar.h"
#include "session/session.h"

namespace marss {
namespace {
constexpr const char *title = "MARSS List", *noDate = "--/--/--";

std::vector<MarssStatusLine> listedLines(const RunStudent& student, const MarssListOptions& options) {
  if (student.lines.empty()) return std::vector<MarssStatusLine>(options.onlyMostRecent ? 0 : 1);
  if (options.onlyMostRecent) return {student.lines.back()};
  if (!showsEveryLine(options)) return {student.lines.front()};
  return {student.lines.begin(), student.lines.end()};
}

FieldKey sortKey(const ListedLine& row, const ListSort& sort) {
  const FieldKey key = listFields()[sort.field].value.key(row);
  const bool byBirthday = sort.field == ListFieldId::BirthDate && sort.birthOrder == BirthOrder::MonthFirst;
  return byBirthday ? MonthFirstDateKey(std::get<double>(key)) : key;
}

std::string rangeLine(const ListRange& range, const SchoolCalendar& calendar) {
  const KeyRange keys = rangeOfField(range.field, range.from, range.to);
  const auto bound = [&](const std::string& understood) -> std::string {
    const int number = Num_FromText(understood);
    if (range.field == ListFieldId::Grade && !understood.empty()) return number < 0 ? "PS" : gradeText(number);
    if (kindOf(range.field) != FieldKind::Day || !number) return understood;
    return "Day # " + understood + " " + calendar.text(number, 3);
  };
  return listFields()[range.field].name + (" from " + bound(keys.fromText())) + " to " + bound(keys.toText());
}

void drawHeader(const MarssList& list, const SchoolCalendar& calendar) {
  const MarssListOptions& options = list.options;
  const auto left = [](int chars, std::string_view text) {
    ReportText_At(PrintJob.textLeft + chars * PrintJob.charWidth, Align::Left, text);
  };
  const auto right = [](std::string_view text) {
    ReportText_At(PrintJob.pageWidth - 2 * PrintJob.charWidth, Align::Right, text);
  };
  const auto down = [](double lines) { PrintJob.lineY += static_cast<int>(lines * PrintJob.lineHeight); };
  ReportPage_DrawFirstLine(title);
  left(2, Fmt("Sort by %s and %s.         %s", listFields()[options.sorts[0].field].name,
              listFields()[options.sorts[1].field].name,
              options.onlyMostRecent ? "Check only most recent status line" : ""));
  right(infoOf(options.criterion).printed);
  const std::vector<ListRange> ranges = rangesInUse(options);
  down(ranges.empty() && list.name.empty() ? 1 : 1.5);
  if (!list.name.empty()) right(list.name);
  if (!ranges.empty()) left(2, "Range(s):");
  for (const ListRange& range : ranges) {
    left(11, rangeLine(range, calendar));
    down(1);
  }
  if (ranges.empty() && !list.name.empty()) down(1);
}

ListPageColumn pageColumn(int id, const std::vector<ListedLine>& rows, const SchoolCalendar& calendar) {
  const MarssListField& field = listFields()[id];
  const auto text = [&](int row) { return field.value.text(rows[row]); };
  if (id == ListFieldId::StudentID) return {field.width, {{field.heading, text, Align::Right, 8}}};
  if (kindOf(id) != FieldKind::Day) return {field.width, {{field.heading, text}}};
  const auto date = [text, &calendar](int row) {
    const int day = Num_FromText(text(row));
    return day ? calendar.text(day, 0) : noDate;
  };
  return {field.width, {{field.heading, {}}, {"", text, Align::Right, 3}, {"", date, Align::Left, 4}}};
}

void MarssList_WriteText(const MarssListOptions& options, const std::vector<ListedLine>& rows) {
  const auto path = AskOutputFile("List TEXT output", "Save Text file as:");
  if (!path) return;
  FileWriter file(Join::Tab);
  std::vector<std::string> texts;
  if (options.numbered) texts.push_back("#");
  for (const int field : options.printed) {
    if (field == ListFieldId::Name)
      texts.insert(texts.end(), {"Last Name", "First Name", "Middle Name"});
    else
      texts.push_back(listFields()[field].heading);
  }
  file.add(texts);
  for (const ListedLine& row : rows) {
    const StudentSummaryRecord& student = *row.summary;
    texts.clear();
    if (options.numbered) texts.push_back(Fmt("%4d", file.lines()));
    for (const int field : options.printed) {
      if (field == ListFieldId::Name)
        texts.insert(texts.end(), {student.LastName.str(), student.FirstName.str(), student.MiddleName.str()});
      else
        texts.push_back(listFields()[field].value.text(row));
    }
    file.add(texts);
  }
  const PrivateFiles privately(std::ranges::count(options.printed, ListFieldId::SocialSecurity) > 0);
  file.save(*path, ErrorCreatingTextFile);
}
}  // namespace

std::vector<ListedLine> selectRows(const StudentRun& run, const MarssList& list) {
  const MarssListOptions& options = list.options;
  std::vector<std::pair<const FieldValue*, KeyRange>> ranges;
  for (const ListRange& range : rangesInUse(options))
    ranges.emplace_back(&listFields()[range.field].value, rangeOfField(range.field, range.from, range.to));
  const bool showsRefNum = Dlg_Event().alt;

  struct Sorted {
    std::array<FieldKey, 2> keys;
    ListedLine row;
  };
  std::vector<Sorted> sorted;
  for (const RunStudent& student : run.students(Who::Marss)) {
    if (options.criterion == MarssListCriterion::Random && !std::ranges::count(list.picked, student.slot)) continue;
    for (const MarssStatusLine& line : listedLines(student, options)) {
      const ListedLine row{student, line, showsRefNum};
      const auto holds = [&](const auto& range) { return range.second.holds(range.first->key(row)); };
      if (isOfKind(line, infoOf(options.criterion).lines) && std::ranges::all_of(ranges, holds))
        sorted.push_back({{sortKey(row, options.sorts[0]), sortKey(row, options.sorts[1])}, row});
    }
  }
  std::ranges::stable_sort(sorted, {}, &Sorted::keys);
  std::vector<ListedLine> rows;
  for (const Sorted& each : sorted) rows.push_back(each.row);
  return rows;
}

void previewList(const MarssList& list, const std::vector<ListedLine>& rows) {
  const auto calendar = SchoolCalendar::load();
  if (!calendar) return;
  ListPage page{.title = title,
                .rows = static_cast<int>(rows.size()),
                .blocks = list.options.columns,
                .numbered = list.options.numbered,
                .drawHeader = [&] { drawHeader(list, *calendar); }};
  for (const int field : list.options.printed) page.columns.push_back(pageColumn(field, rows, *calendar));
  if (PrintJob_Preview([&] { ListPage_DrawRows(page); }, {.textFile = true, .title = title}) == Printed::TextFile)
    MarssList_WriteText(list.options, rows);
}
}  // namespace marss
