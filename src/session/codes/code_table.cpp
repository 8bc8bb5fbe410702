#include "session/codes/code_table.h"

#include "platform/text.h"

namespace {
const CodeRow* Find(const CodeList& list, int code) {
  const auto row = std::ranges::find(list.rows, code, &CodeRow::code);
  return row == list.rows.end() ? nullptr : &*row;
}

const CodeRow* FindText(const CodeList& list, std::string_view text) {
  const auto row = std::ranges::find_if(list.rows, [text](const CodeRow& r) { return r.text == text; });
  return row == list.rows.end() ? nullptr : &*row;
}

const CodeRow& TextsOf(const CodeList& list, int code) {
  static constexpr CodeRow none{0, ""};
  const CodeRow* row = Find(list, code);
  return row ? *row : list.unknown ? list.rows[list.unknown - 1u] : none;
}

const char* DescOf(const CodeRow& row) { return *row.desc ? row.desc : row.label; }
}  // namespace

std::string CodeList::text(int code) const { return TextsOf(*this, code).text; }
std::string CodeList::label(int code) const { return TextsOf(*this, code).label; }
std::string CodeList::desc(int code) const { return DescOf(TextsOf(*this, code)); }
std::string CodeList::second(int code) const { return TextsOf(*this, code).second; }

int CodeList::group(int code) const {
  const CodeRow* row = Find(*this, code);
  return row ? row->group : 0;
}

std::string CodeList::filed(int code) const {
  const std::string own = text(code);
  return own.empty() || own[0] == ' ' ? text(standardCode()) : own;
}

int CodeList::index(int code) const {
  for (std::size_t n = first; n <= rows.size(); ++n)
    if (rows[n - 1].code == code) return static_cast<int>(n);
  return absent;
}

int CodeList::at(int position) const {
  if (rows.empty()) return 0;
  const bool exists = position >= 1 && position <= static_cast<int>(rows.size());
  return rows[static_cast<std::size_t>(exists ? position : outside) - 1].code;
}

int CodeList::standardCode() const { return at(standard); }

int CodeList::ofText(std::string_view text) const {
  const CodeRow* row = FindText(*this, text);
  return row ? row->code : 0;
}

int CodeList::indexOfText(std::string_view text) const {
  const CodeRow* row = FindText(*this, text);
  return row ? static_cast<int>(row - rows.data()) + 1 : absent;
}

std::string CodeList::shown(int position) const {
  const CodeRow& row = rows[static_cast<std::size_t>(position) - 1];
  switch (show) {
    case Show::Desc: return DescOf(row);
    case Show::Label: return row.label;
    case Show::TextLabel: return Fmt("%s %s", row.text, row.label);
    case Show::TextDashLabel: return Fmt("%s - %s", row.text, row.label);
  }
  return {};
}

const CodeList& CodeTable::operator()(int state) const {
  static constexpr CodeList none{.rows = {}, .absent = 0};
  const auto own = std::ranges::find(lists, state, &Of::state);
  const auto list = own != lists.end() ? own : std::ranges::find(lists, 0, &Of::state);
  return list == lists.end() ? none : list->list;
}
