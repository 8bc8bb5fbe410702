// Sorting by a heading.
#include "platform/dates.h"
#include "platform/qt/lists_view.h"
#include "platform/text.h"

namespace {
std::optional<std::int64_t> AsDate(const std::string& text) {
  return std::ranges::count(text, '/') == 2 ? Date_FromTyped(text, 0) : std::nullopt;
}
std::optional<std::int64_t> AsNumber(const std::string& text) { return Num_FromDecimal(text, 4); }

// Sorts a column by dates or numbers if it has nothing else, otherwise as people sort words: "Room 9" before "Room 10".
// Empty cells always come last.
std::vector<int> Sorted(const std::vector<std::string>& texts, bool falling) {
  std::vector<int> rows(texts.size());
  std::iota(rows.begin(), rows.end(), 0);
  const auto blank = std::ranges::stable_partition(rows, [&](int row) { return !texts[row].empty(); });
  const std::span filled(rows.begin(), blank.begin());
  const auto by = [&](const auto& keys) {
    std::ranges::stable_sort(filled, [&](int a, int b) { return falling ? keys[b] < keys[a] : keys[a] < keys[b]; });
  };
  for (const auto read : {AsDate, AsNumber}) {
    std::vector<std::optional<std::int64_t>> keys(texts.size());
    if (!std::ranges::all_of(filled, [&](int row) { return (keys[row] = read(texts[row])).has_value(); })) continue;
    by(keys);
    return rows;
  }
  QCollator words(QLocale(QLocale::English, QLocale::UnitedStates));
  words.setNumericMode(true);
  words.setCaseSensitivity(Qt::CaseInsensitive);
  std::vector<QCollatorSortKey> keys;
  for (const std::string& text : texts) keys.push_back(words.sortKey(Q(text)));
  by(keys);
  return rows;
}
}  // namespace

void CellList::Data::sort(int column, Qt::SortOrder direction) {
  if (column < 0 && order_.empty()) return;
  emit layoutAboutToBeChanged({}, VerticalSortHint);
  const QModelIndexList before = persistentIndexList();
  std::vector<int> chosen;  // rows of the program
  for (const QModelIndex& at : before) chosen.push_back(ProgramRow(at.row()));

  order_.clear();
  if (column >= 0) {
    std::vector<std::string> texts;
    for (int row = 0; row < known_; ++row) texts.push_back(Text({row, column}));
    order_ = Sorted(texts, direction == Qt::DescendingOrder);
  }
  std::vector<int> shown(known_);
  for (int row = 0; row < known_; ++row) shown[ProgramRow(row)] = row;
  QModelIndexList after;
  for (qsizetype i = 0; i < before.size(); ++i) after << index(shown[chosen[i]], before[i].column());
  changePersistentIndexList(before, after);
  emit layoutChanged({}, VerticalSortHint);
}

QModelIndex CellList::Data::Shown(ListCell cell) const {
  const auto at = std::ranges::find(order_, cell.row);
  return index(at == order_.end() ? cell.row : static_cast<int>(at - order_.begin()), cell.col);
}
