#pragma once
// The states' code tables. A record stores a code, and files get its text. Users see its label or description, and
// combo boxes list the rows in their order. DiplomaType_IA().text(1): the text in the open state's list.
#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "session/session.h"

struct CodeRow {
  std::int16_t code;
  const char* text;  // as the state's files have it
  const char* label = "";
  const char* desc = "";  // empty if it is the same as the label
  const char* second = "";
  std::int16_t group = 0;
};

enum class Show : std::uint8_t { Desc, Label, TextLabel /* "%s %s" */, TextDashLabel /* "%s - %s" */ };

struct CodeList {  // rows and positions count from 1
  std::span<const CodeRow> rows;
  Show show = Show::Desc;
  std::uint8_t unknown = 0;   // the row whose texts are used for a code that has no row; 0: empty texts
  std::uint8_t absent = 1;    // the position selected for such a code; 0: nothing is selected
  std::uint8_t outside = 1;   // the row taken for a position that does not exist
  std::uint8_t standard = 1;  // the row of the default code
  std::uint8_t first = 1;     // rows before it are never selected by their code

  std::string text(int code) const;
  std::string label(int code) const;
  std::string desc(int code) const;
  std::string second(int code) const;
  int group(int code) const;          // 0: no such code
  std::string filed(int code) const;  // the text, or the default code's if it is empty or begins with a blank
  int index(int code) const;
  int at(int position) const;
  int standardCode() const;
  int ofText(std::string_view) const;       // the code whose text is exactly this; 0: none
  int indexOfText(std::string_view) const;  // as index()
  std::string shown(int position) const;    // its line in a combo box
};

constexpr int OtherStates = 0;  // in a CodeTable: those without a list of their own

struct CodeTable {
  struct Of {
    int state = -1;
    CodeList list = {};
  };
  std::array<Of, 5> lists;

  const CodeList& operator()(int state = StateSelector) const;  // a list without rows when the state has none
};

constexpr CodeTable CodesOf(int state, CodeList list) { return {{CodeTable::Of{state, list}}}; }

// Selected rows of a table, for combo boxes that offer only those.
template <const auto& Rows, auto Offered>
constexpr auto RowsWhere = [] {
  std::array<CodeRow, static_cast<std::size_t>(std::ranges::count_if(Rows, Offered))> rows;
  std::ranges::copy_if(Rows, rows.begin(), Offered);
  return rows;
}();
