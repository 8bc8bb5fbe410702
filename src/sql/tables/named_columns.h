#pragma once
// For table modules whose records name their members after the columns:
//   constexpr auto columns = Numbered<RemovalRow>({COLUMN(StuRefNum), COLUMN(Date, Sql::Date), COLUMN(Reason)});
// The SQL type follows from the member's, unless it is given. Columns are numbered from 1.
#include <array>
#include <optional>

#include "sql/table.h"

#define COLUMN(member, ...) COLUMN_AS(#member, member __VA_OPT__(, ) __VA_ARGS__)
// A member with another name, or inside another: COLUMN_AS("Phone01_Type", Phones[0].Type).
#define COLUMN_AS(name, member, ...) \
  NamedColumn<MEMBER_OF(member)> { name __VA_OPT__(, ) __VA_ARGS__ }
// A letter that may be a blank, which the server returns as an empty text.
#define LETTER_OR_BLANK(member) \
  LetterOrBlank<MEMBER_OF(member)> { #member }
#define MEMBER_OF(member) decltype([](auto& r) -> auto& { return r.member; })

namespace sql_detail {
template <class M>
struct TypeOf {
  static constexpr Sql type = std::is_same_v<M, bool>           ? Sql::Boolean
                              : std::is_same_v<M, char>         ? Sql::Char
                              : std::is_same_v<M, std::string>  ? Sql::Text
                              : std::is_same_v<M, double>       ? Sql::Double
                              : std::is_same_v<M, float>        ? Sql::Float
                              : sizeof(M) < 4                   ? Sql::SmallInt
                              : std::is_same_v<M, std::int32_t> ? Sql::Integer
                                                                : Sql::UBigInt;
  static constexpr std::uint16_t width = 0;
};
template <std::size_t N>
struct TypeOf<FixedText<N>> {
  static constexpr Sql type = Sql::VarChar;
  static constexpr std::uint16_t width = N + 1;
};
}  // namespace sql_detail

template <class Member>
struct NamedColumn {
  const char* name;
  std::optional<Sql> type{};
  const char* extra = "";

  template <class R>
  constexpr operator Column<R>() const {
    using M = std::remove_cvref_t<decltype(Member{}(std::declval<R&>()))>;
    if constexpr (std::is_same_v<M, Seconds1904>)
      if (type == Sql::Date || type == Sql::DateTime)
        return {1,
                name,
                *type,
                0,
                [](const R& r, Value& v) { v.t = Member{}(r); },
                [](R& r, const Value& v) { Member{}(r) = v.t; },
                extra};
    using Type = sql_detail::TypeOf<M>;
    return {1,
            name,
            type.value_or(Type::type),
            Type::width,
            [](const R& r, Value& v) { sql_detail::toValue(Member{}(r), v); },
            [](R& r, const Value& v) { sql_detail::fromValue(Member{}(r), v); },
            extra};
  }
};

template <class Member>
struct LetterOrBlank {
  const char* name;

  template <class R>
  constexpr operator Column<R>() const {
    Column<R> column = NamedColumn<Member>{name};
    column.in = [](R& r, const Value& v) { Member{}(r) = v.i ? static_cast<char>(v.i) : ' '; };
    return column;
  }
};

// For columns that are added after districts have the table. Opening a district adds them if they are missing. In the
// tables of earlier years, statements do without them. AddedLater{COLUMN(JrSrRule)}
template <class C>
struct AddedLater {
  C column;

  template <class R>
  constexpr operator Column<R>() const {
    Column<R> added = column;
    added.addedLater = true;
    return added;
  }
};

template <class R, std::size_t N>
constexpr std::array<Column<R>, N> Numbered(const Column<R> (&list)[N]) {
  auto columns = std::to_array(list);
  std::int16_t id = 0;
  for (auto& c : columns)
    if (c.id != 0) c.id = ++id;  // 0: records do not hold it
  return columns;
}
