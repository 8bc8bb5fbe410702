#include "lists/fields/field_values.h"

#include "session/codes/code_table.h"
#include "students/student_values.h"

namespace lists {
namespace {
FieldValue valueOf(FieldKind kind, Words shown, KeyReader key) { return {kind, std::move(shown), key, {key}}; }

Words written(Integer value, std::function<std::string(std::int64_t)> write) {
  return {value.rows, [=](const RowView& view) { return write(value(view)); }};
}

Words lookedUp(const CodeTable& table, Integer code, std::string (CodeList::*column)(int) const) {
  return written(code, [&list = table(), column](std::int64_t n) { return (list.*column)(static_cast<int>(n)); });
}

FieldValue date(Integer seconds, bool longYear) {
  return valueOf(FieldKind::Date,
                 written(seconds, [=](std::int64_t n) { return Date_ToText(Seconds1904(n), longYear); }),
                 {seconds.rows, [=](const RowView& view) { return DateKey(Seconds1904(seconds(view))); }});
}
}  // namespace

FieldValue FieldValue::shownAs(Words shown) && {
  text = std::move(shown);
  return std::move(*this);
}

FieldValue FieldValue::sortedBy(std::vector<KeyReader> keys) && {
  order = std::move(keys);
  return std::move(*this);
}

FieldValue FieldValue::testedAs(FieldKind other) && {
  kind = other;
  return std::move(*this);
}

FieldValue FieldValue::inParts(std::vector<FieldPart> columns) && {
  parts = std::move(columns);
  return std::move(*this);
}

unsigned FieldValue::rows() const {
  unsigned needed = text.rows | key.rows;
  for (const KeyReader& part : order) needed |= part.rows;
  for (const FieldPart& part : parts) needed |= part.text.rows;
  return needed;
}

const FieldChoice* FieldValue::choiceAt(int position) const {
  if (choices.empty()) return nullptr;
  return &choices[position >= 1 && position <= std::ssize(choices) ? static_cast<std::size_t>(position - 1) : 0];
}

KeyRange FieldValue::range(std::string_view from, std::string_view to) const {
  return {kind, from.substr(0, longestBound), to.substr(0, longestBound)};
}

FieldValue nothing() {
  return text({0, [](const RowView&) { return ""; }}).testedAs(FieldKind::None);
}

FieldValue text(Words words) { return valueOf(FieldKind::Text, words, anyCase(words)); }
FieldValue wholeText(Words words) { return text(words).testedAs(FieldKind::WholeText); }
FieldValue letter(Words words) { return text(words).testedAs(FieldKind::Letter); }

FieldValue personName(Words lastFirst) {
  return valueOf(FieldKind::Name, lastFirst,
                 {lastFirst.rows, [=](const RowView& view) { return NameKey(lastFirst(view)); }});
}

FieldValue number(Integer value) {
  return valueOf(FieldKind::Number, written(value, [](std::int64_t n) { return std::to_string(n); }), numberOf(value));
}

FieldValue numberIn(Words words) { return valueOf(FieldKind::Number, words, leadingNumberOf(words)); }

FieldValue scaled(Integer value, int digits) {
  const double unit = digits == 1 ? 10 : 100;
  return valueOf(FieldKind::Decimal, written(value, [=](std::int64_t n) { return Num_DecimalText(n, digits); }),
                 {value.rows, [=](const RowView& view) { return static_cast<double>(value(view)) / unit; }});
}

FieldValue yesNo(Integer flag) {
  return valueOf(FieldKind::YesNo, written(flag, [](std::int64_t set) { return set ? "Y" : "N"; }),
                 {flag.rows, [=](const RowView& view) { return flag(view) ? 1. : 0.; }});
}

FieldValue noYes(Integer flag) { return yesNo(is(flag, 0)); }
FieldValue longDate(Integer seconds) { return date(seconds, true); }
FieldValue recordDate(Integer seconds) { return date(seconds, false); }
FieldValue storedCode(const CodeTable& table, Integer code) { return number(code).shownAs(textOf(table, code)); }

FieldValue password(Words stored) {
  return text(stored).shownAs({stored.rows, [=](const RowView& view) { return PasswordText(stored(view)); }});
}

Words textOf(const CodeTable& table, Integer code) { return lookedUp(table, code, &CodeList::text); }
Words labelOf(const CodeTable& table, Integer code) { return lookedUp(table, code, &CodeList::label); }
Words descOf(const CodeTable& table, Integer code) { return lookedUp(table, code, &CodeList::desc); }

Integer is(Integer value, int stored) {
  return {value.rows, [=](const RowView& view) { return value(view) == stored; }};
}

KeyReader anyCase(Words words) {
  return {words.rows, [=](const RowView& view) { return Str_UpperCopy(words(view)); }};
}

KeyReader exactly(Words words) { return {words.rows, words.read}; }

KeyReader numberOf(Integer value) {
  return {value.rows, [=](const RowView& view) { return static_cast<double>(value(view)); }};
}

KeyReader leadingNumberOf(Words words) {
  return numberOf({words.rows, [=](const RowView& view) { return Num_FromText(words(view)); }});
}

}  // namespace lists
