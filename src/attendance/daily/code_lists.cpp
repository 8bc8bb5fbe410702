#include "attendance/daily/code_lists.h"

#include "platform/dialogs.h"
#include "platform/draw.h"

namespace attendance {
namespace {
constexpr ItemId keys = 10000, keysOfAList = 128;  // hits of keys in the lists; plus the character

constexpr std::string_view digits = "0123456789";

void mapKeys(ItemId list, std::string_view characters, ItemId typedIn) {
  for (const char key : characters) Dlg_MapKey(key, keys + (list - CodeLists::WholeDay) * keysOfAList + key, typedIn);
}

RowList<Mark> listOf(ItemId item, Mark last) {
  RowList<Mark> list(
      item, {{"", 1, Align::Right, [](Mark mark) { return std::to_string(mark); }}, {"", 6, Align::Left, markText}});
  std::vector<Mark> marks;
  for (int mark = Pres; mark <= last; ++mark) marks.push_back(static_cast<Mark>(mark));
  mapKeys(item, digits, item);
  list.Show(std::move(marks));
  return list;
}

void drawMark(const Rect& place, bool inUse) {
  constexpr Color darkGrey = 0x606060;
  if (inUse) Rect_Fill({place.left, place.top, place.right, place.top + 2}, darkGrey);
}
}  // namespace

const char* markText(Mark mark) {
  static constexpr const char* texts[] = {"Pres", "Abs E", "Abs U", "Tdy E", "Tdy U", "Nonm"};
  return texts[mark];
}

CodeLists::CodeLists(ItemId wholeDayMark, ItemId halvesMark, Mark last)
    : wholeDayMark_(wholeDayMark),
      halvesMark_(halvesMark),
      lists_{listOf(WholeDay, last), listOf(Morning, TdyU), listOf(Afternoon, TdyU)} {
  DlgItem_SetDrawProc(wholeDayMark, [this](const Rect& place) { drawMark(place, wholeDay_); });
  DlgItem_SetDrawProc(halvesMark, [this](const Rect& place) { drawMark(place, !wholeDay_); });
}

void CodeLists::GoTo(TypedCodes::Place place, ItemId numbers) {
  const bool isThere = Owns(DlgItem_WithFocus());
  if (place == TypedCodes::Number) DlgItem_SelectText(numbers);
  if (place == TypedCodes::Codes && !isThere) DlgItem_SelectText(WholeDay);
  if (place == TypedCodes::Afternoon) DlgItem_SelectText(Afternoon);
}

void CodeLists::Show(Halves day) {
  day_ = day;
  wholeDay_ = day.am == day.pm;
  Select();
}

bool CodeLists::Owns(ItemId hit) { return hit >= WholeDay && hit <= Afternoon; }

void CodeLists::TakeLetters() {
  for (const ItemId list : {WholeDay, Morning, Afternoon}) mapKeys(list, "ABCDEFGHIJKLMNOPQRSTUVWXYZ", list);
}

void CodeLists::TakeDigits(ItemId in) { mapKeys(WholeDay, digits, in); }

std::optional<CodeLists::TypedCode> CodeLists::Typed(ItemId hit) const {
  if (hit < keys || hit >= keys + 3 * keysOfAList) return {};
  const int list = (hit - keys) / keysOfAList;
  const char key = static_cast<char>((hit - keys) % keysOfAList);
  for (const Mark mark : lists_[list].Rows())
    if (key == '0' + mark || key == markText(mark)[0]) return TypedCode{WholeDay + list, key, mark};
  return TypedCode{WholeDay + list, key, {}};
}

std::optional<CodeLists::Choice> CodeLists::Accept(ItemId hit) {
  if (!Owns(hit)) return {};
  const Mark* mark = lists_[hit - WholeDay].Selected();
  if (!mark) {
    Select();
    return {};
  }
  const bool byArrow = Dlg_Event().what == DlgEvent::KeyPress;
  return Choice{Choose(hit, *mark), byArrow};
}

Halves CodeLists::Choose(ItemId list, Mark mark) {
  wholeDay_ = list == WholeDay;
  if (day_.am == Nonm) day_ = {};
  if (list != Afternoon) day_.am = mark;
  if (list != Morning) day_.pm = mark;
  Select();
  return day_;
}

void CodeLists::Select() {
  constexpr int none = -1;
  auto& [whole, morning, afternoon] = lists_;
  List_SelectRow(whole, wholeDay_ && day_.am < List_CountRows(whole) ? day_.am : none);
  List_SelectRow(morning, wholeDay_ ? none : day_.am);
  List_SelectRow(afternoon, wholeDay_ ? none : day_.pm);
  DlgItem_Redraw(wholeDayMark_);
  DlgItem_Redraw(halvesMark_);
}
}  // namespace attendance
