#pragma once
// For table modules whose records name their members after the columns. `Row` is the record's type there:
//   constexpr auto columns = Numbered<Row>({COLUMN(StuRefNum), COLUMN(Date, Sql::Date), COLUMN(Reason)});
// The SQL type follows from the member's, unless it is given. Columns are numbered from 1.
#include <array>

#include "sql/table.h"

#define COLUMN(name, ...) NamedColumn<&Row::name, Row>(#name __VA_OPT__(, ) __VA_ARGS__)
// A member of a member, a place in its array ...: PART("SubTermA_4", &Row::slot, &ScheduleSlot::first, &GradeSet::subTerm, 3)
#define PART(name, ...) PartColumn<Row, __VA_ARGS__>(name)
// The server gives a stored blank back as an empty text.
#define LETTER_OR_BLANK(name) LetterOrBlank<&Row::name, Row>(#name)

namespace sql_detail {
template <class M>
struct TypeOf {
  static constexpr Sql type = std::is_same_v<M, bool>          ? Sql::Boolean
                              : std::is_same_v<M, char>        ? Sql::Char
                              : std::is_same_v<M, std::string> ? Sql::Text
                              : std::is_same_v<M, double>      ? Sql::Double
                              : std::is_same_v<M, float>       ? Sql::Float
                              : sizeof(M) < 4                  ? Sql::SmallInt
                              : std::is_signed_v<M>            ? Sql::Integer
                                                               : Sql::UBigInt;
  static constexpr std::uint16_t width = 0;
};
template <std::size_t N>
struct TypeOf<FixedText<N>> {
  static constexpr Sql type = Sql::VarChar;
  static constexpr std::uint16_t width = N + 1;
};
template <auto step, auto... more, class R>
constexpr auto& part(R& r) {  // steps: members, and places in arrays
  if constexpr (sizeof...(more) > 0) return part<more...>(part<step>(r));
  else if constexpr (std::is_member_object_pointer_v<decltype(step)>) return r.*step;
  else return r[step];
}
template <auto P, class R>
using Member = std::remove_cvref_t<decltype(std::declval<R&>().*P)>;
}  // namespace sql_detail

template <auto P, class R, class M = sql_detail::Member<P, R>>
constexpr Column<R> NamedColumn(const char* name, Sql type = sql_detail::TypeOf<M>::type, const char* extra = "") {
  if constexpr (std::is_same_v<M, Seconds1904>) {
    if (type == Sql::Date) return dateCol<P, R>(1, name, extra);
    if (type == Sql::DateTime) return timeCol<P, R>(1, name, extra);
  }
  return col<P, R>(1, name, type, sql_detail::TypeOf<M>::width, extra);
}

template <class R, auto... steps>
constexpr Column<R> PartColumn(const char* name) {
  using Type = sql_detail::TypeOf<std::remove_cvref_t<decltype(sql_detail::part<steps...>(std::declval<R&>()))>>;
  return {1, name, Type::type, Type::width,
          [](const R& r, Value& v) { sql_detail::toValue(sql_detail::part<steps...>(r), v); },
          [](R& r, const Value& v) { sql_detail::fromValue(sql_detail::part<steps...>(r), v); }};
}

template <auto P, class R>
constexpr Column<R> LetterOrBlank(const char* name) {
  auto column = col<P, R>(1, name, Sql::Char);
  column.in = [](R& r, const Value& v) { r.*P = v.i ? static_cast<char>(v.i) : ' '; };
  return column;
}

template <class R, std::size_t N>
constexpr std::array<Column<R>, N> Numbered(const Column<R> (&list)[N]) {
  auto columns = std::to_array(list);
  std::int16_t id = 0;
  for (auto& c : columns)
    if (c.id != 0) c.id = ++id;  // 0: records do not hold it
  return columns;
}
