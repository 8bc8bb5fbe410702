#pragma once
// How the catalog describes a field's value: yesNo(&General::IsTitle3), or
// number(&Summary::Homeroom).shownAs(AdvisorText).
#include <functional>
#include <string>
#include <type_traits>
#include <vector>

#include "lists/fields/field_kinds.h"
#include "lists/fields/row_view.h"

struct CodeTable;

namespace lists {

// The tables that must be read for a record. The run knows those of the sub-records.
template <class Record>
constexpr unsigned RowsOf = 0;
template <>
inline constexpr unsigned RowsOf<GeneralStudentRow> = Rows::General;
template <>
inline constexpr unsigned RowsOf<StudentContactRef> = Rows::Contacts;

// Reads something from a row: a member of one of its records, or a function of one.
template <class T>
struct Reader {
  unsigned rows = 0;
  std::function<T(const RowView&)> read;

  Reader() = default;
  Reader(unsigned needed, std::function<T(const RowView&)> function) : rows(needed), read(std::move(function)) {}
  template <class Record, class Member>
  Reader(Member Record::*member)
      : Reader(RowsOf<Record>, [member](const RowView& view) { return T(view.record<Record>().*member); }) {}
  template <class Record, class Result>
  Reader(Result (*function)(const Record&))
      : Reader(RowsOf<Record>, [function](const RowView& view) { return T(function(view.record<Record>())); }) {}

  T operator()(const RowView& view) const { return read(view); }
};
using Integer = Reader<std::int64_t>;
using Words = Reader<std::string>;
using KeyReader = Reader<FieldKey>;

struct FieldPart {  // a column of the text file
  std::string heading;
  Words text;
};
struct FieldChoice {  // for a field of kind Chosen
  int code;
  std::string offered, name;  // in the combo box; in the Lists window
};

struct FieldValue {
  FieldKind kind = FieldKind::None;
  Words text;
  KeyReader key;                   // what a criterion tests
  std::vector<KeyReader> order;    // what a sort key compares, one after the other
  std::vector<FieldPart> parts{};  // none: one column
  std::vector<FieldChoice> choices{};
  std::size_t longestBound = std::string::npos;  // bounds are cut as the values are

  FieldValue shownAs(Words) &&;
  FieldValue sortedBy(std::vector<KeyReader>) &&;
  FieldValue testedAs(FieldKind) &&;
  FieldValue inParts(std::vector<FieldPart>) &&;
  unsigned rows() const;
  const FieldChoice* choiceAt(int position) const;  // from 1; any other gives the first; null: there are none
  KeyRange range(std::string_view from, std::string_view to) const;
};

FieldValue nothing();  // shows nothing, lets everybody pass and sorts as equal
FieldValue text(Words);
FieldValue wholeText(Words);
FieldValue letter(Words);
FieldValue personName(Words lastFirst);  // "Moore, Ann"
FieldValue number(Integer);
FieldValue numberIn(Words);              // shown as the text, compared as the number that it begins with
FieldValue scaled(Integer, int digits);  // stored in tenths or hundredths
FieldValue yesNo(Integer);
FieldValue noYes(Integer);  // what is stored is the opposite
FieldValue longDate(Integer);
FieldValue recordDate(Integer);                    // of a sub-record: "03/15/18"
FieldValue storedCode(const CodeTable&, Integer);  // shown as its text, compared as it is stored
FieldValue password(Words);                        // masked for those who may not see it

Words textOf(const CodeTable&, Integer code), labelOf(const CodeTable&, Integer code),
    descOf(const CodeTable&, Integer code);
Integer is(Integer, int stored);

KeyReader anyCase(Words), exactly(Words), numberOf(Integer), leadingNumberOf(Words);

}  // namespace lists
