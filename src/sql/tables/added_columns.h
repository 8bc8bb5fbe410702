#pragma once
// For tables whose newest columns older districts lack. Each says so in its own row:
//   constexpr auto columns = NumberedWithAdded<Row>({COLUMN(StuRefNum), AddedLater{COLUMN(JrSrRule)}});
// `columns.addedLater()` goes to addColumns, in a function that session/login.cpp calls when a district is opened, and
// to findColumns where another year's table is read.
#include "sql/tables/named_columns.h"

template <class C>
struct AddedLater {
  C column;
};

template <class R>
struct ListedColumn {
  Column<R> column;
  bool addedLater = false;

  template <class C>
  constexpr ListedColumn(const C& c) : column(static_cast<Column<R>>(c)) {}
  template <class C>
  constexpr ListedColumn(const AddedLater<C>& c) : column(static_cast<Column<R>>(c.column)), addedLater(true) {}
};

template <class R, std::size_t N>
struct NumberedColumns : std::array<Column<R>, N> {
  std::array<bool, N> isAddedLater{};

  std::vector<std::int16_t> addedLater() const {  // their ids
    std::vector<std::int16_t> ids;
    for (std::size_t n = 0; n < N; ++n)
      if (isAddedLater[n]) ids.push_back((*this)[n].id);
    return ids;
  }
};

template <class R, std::size_t N>
constexpr NumberedColumns<R, N> NumberedWithAdded(const ListedColumn<R> (&list)[N]) {
  NumberedColumns<R, N> columns{};
  std::int16_t id = 0;
  for (std::size_t n = 0; n < N; ++n) {
    columns[n] = list[n].column;
    columns.isAddedLater[n] = list[n].addedLater;
    if (columns[n].id != 0) columns[n].id = ++id;  // 0: records do not hold it
  }
  return columns;
}
