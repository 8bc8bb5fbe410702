#pragma once
// A column of telephone numbers, which are written and read in one form: other programs and older versions store them
// as they were typed.
#include "platform/phone_text.h"
#include "sql/tables/named_columns.h"

#define PHONE(member) PHONE_AS(#member, member)
#define PHONE_AS(name, member) \
  PhoneColumn<MEMBER_OF(member)> { name }

template <class Member>
struct PhoneColumn {
  const char* name;

  template <class R>
  constexpr operator Column<R>() const {
    Column<R> column = NamedColumn<Member>{name};
    column.out = [](const R& r, Value& v) { v.s = Phone_Text(Member{}(r)); };
    column.in = [](R& r, const Value& v) { Member{}(r) = v.null ? "" : Phone_Text(v.s); };
    return column;
  }
};
