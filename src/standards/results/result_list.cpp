#include "standards/results/result_list.h"

#include "platform/draw.h"
#include "standards/results/result_columns.h"

namespace standards {
namespace {
constexpr int margin = 4, commentChars = 36;

// The places of the columns in a row, from left to right. The last one gets the remaining width.
std::vector<Rect> columnsIn(const Rect& row) {
  const int character = Text_PixelWidth("0");
  const int top = (row.height() - Text_GetMetrics().lineHeight()) / 2;
  std::vector<Rect> places;
  for (int left = margin; const auto& column : resultColumns()) {
    places.push_back({left, top, left + (column.chars ? column.chars : commentChars) * character, row.bottom});
    left = places.back().right + character;
  }
  places.back().right = row.right - margin;
  return places;
}

void drawIn(const Rect& place, Align align, Face face, std::string_view text) {
  Text_SetFace(face);
  const int x = align == Align::Left    ? place.left
                : align == Align::Right ? place.right
                                        : place.left + place.width() / 2;
  Text_Draw(x, place.top, Text_TruncateToWidth(place.width(), text), align);
}
}  // namespace

StudentResultList::StudentResultList(ItemId list, ItemId titles, ListHits hits, const SBDefinitions& definitions)
    : definitions_(definitions),
      list_(
          list, [this](const CellDraw& cell) { drawLine(cell); }, hits),
      titles_(titles, [this](const CellDraw& cell) { drawTitles(cell); }) {
  List_SkipEmpty(list_);
  List_SetNone(list_, "This student has no results.");
  List_SkipEmpty(titles_);
  List_AddRows(titles_, 2);
  List_SetRowHeight(titles_, 0);
}

void StudentResultList::show(std::vector<SBResult> results, const SBResult* selected) {
  List_DeleteRows(list_);
  results_ = std::move(results);
  SortStudentSBResults(results_);
  lines_ = SBResultLines(definitions_, results_);
  List_AddRows(list_, static_cast<int>(lines_.size()));
  // Only results can be selected, so only their cells have a text: the one that screen readers speak.
  for (int row = 0; row < std::ssize(lines_); ++row) {
    const SBLine& line = lines_[row];
    if (line.kind != SBLine::Result) continue;
    const ResultRow shown = resultRowOf(definitions_, line, results_);
    List_SetCell(list_, {row, 0}, line.text + ", " + Date_ToText(shown.result.date) + ": " + shown.symbol);
    if (selected && shown.result == *selected) List_SelectRow(list_, row);
  }
}

int StudentResultList::selected() const {
  const int row = List_FirstSelected(list_);
  return row < 0 ? -1 : lines_[row].result;
}

void StudentResultList::drawLine(const CellDraw& cell) const {
  const SBLine& line = lines_[cell.cell.row];
  const std::vector<Rect> places = columnsIn(cell.rect);
  if (line.kind != SBLine::Result) {
    Rect whole = places.back();
    whole.left = margin + indentOf(line.kind) * Text_PixelWidth("0");
    return drawIn(whole, Align::Left, Bold, line.text);
  }
  const ResultRow row = resultRowOf(definitions_, line, results_);
  for (std::size_t n = 0; const auto& column : resultColumns()) {
    const Face face = n == SymbolColumn && !row.result.calculated ? Bold : Plain;
    drawIn(places[n++], column.align, face, column.text(row));
  }
}

void StudentResultList::drawTitles(const CellDraw& cell) const {
  const std::vector<Rect> places = columnsIn(cell.rect);
  if (cell.cell.row == 0) {
    Rect both = places[SymbolColumn];
    both.right = places[SymbolColumn + 1].right;
    return drawIn(both, Align::Center, Bold, resultColumns()[SymbolColumn].group);
  }
  for (std::size_t n = 0; const auto& column : resultColumns()) drawIn(places[n++], column.align, Bold, column.title);
}

}  // namespace standards
