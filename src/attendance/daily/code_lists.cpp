#include "attendance/daily/code_lists.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/draw.h"

namespace attendance {
namespace {
// The hits of the digits: ten for each list.
constexpr ItemId firstDigit = 600, digits = 10, endOfDigits = firstDigit + 3 * digits, firstTab = endOfDigits;

RowList<Mark> listOf(ItemId item, Mark last) {
  RowList<Mark> list(
      item, {{"", 1, Align::Right, [](Mark mark) { return std::to_string(mark); }}, {"", 6, Align::Left, markText}});
  std::vector<Mark> marks;
  for (int mark = Pres; mark <= last; ++mark) marks.push_back(static_cast<Mark>(mark));
  for (int digit = 0; digit < digits; ++digit)
    Dlg_MapKey('0' + digit, firstDigit + (item - CodeLists::WholeDay) * digits + digit, item);
  list.Show(std::move(marks));
  return list;
}

bool isDigitHit(ItemId hit) { return hit >= firstDigit && hit < endOfDigits; }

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

void CodeLists::Show(Halves day) {
  day_ = day;
  wholeDay_ = day.am == day.pm;
  Select();
}

bool CodeLists::Owns(ItemId hit) { return (hit >= WholeDay && hit <= Afternoon) || isDigitHit(hit); }

std::optional<CodeLists::Digit> CodeLists::Typed(ItemId hit) const {
  if (!isDigitHit(hit)) return {};
  const int list = (hit - firstDigit) / digits, digit = (hit - firstDigit) % digits;
  return Digit{WholeDay + list, static_cast<char>('0' + digit), digit < List_CountRows(lists_[list])};
}

void CodeLists::MapTab(const TypedCodes& typing, ItemId afterACode) {
  for (const ItemId list : {WholeDay, Morning, Afternoon})
    Dlg_MapKey(Key::Tab, typing.IsChosen(list) ? afterACode : list < Afternoon ? firstTab + list - WholeDay : 0, list);
}

bool CodeLists::GoesOn(ItemId hit, TypedCodes& typing) {
  if (hit != firstTab && hit != firstTab + 1) return false;
  const ItemId next = WholeDay + hit - firstTab + 1;
  DlgItem_SelectText(next);
  typing.Tab(next);
  return true;
}

std::optional<CodeLists::Choice> CodeLists::Accept(ItemId hit) {
  if (const std::optional<Digit> typed = Typed(hit)) {
    if (typed->isCode) return Choice{Choose(typed->list, static_cast<Mark>(typed->digit - '0')), By::Digit};
    const int last = List_CountRows(lists_[typed->list - WholeDay]) - 1;
    WarningBox(Refusal_Text(std::string(1, typed->digit), Fmt("The codes are 0 to %d.", last)));
    return {};
  }
  const DlgEvent::What what = Dlg_Event().what;
  if (!Owns(hit)) return {};
  const Mark* mark = lists_[hit - WholeDay].Selected();
  if (!mark) {
    Select();
    return {};
  }
  Choose(hit, *mark);
  return Choice{day_, what == DlgEvent::KeyPress ? By::Arrow : By::Click};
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
