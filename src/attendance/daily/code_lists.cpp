#include "attendance/daily/code_lists.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/draw.h"
#include "platform/list_codes.h"

namespace attendance {
namespace {
constexpr ItemId typedIn = 10000;  // hits of typed codes: this plus the list

// A digit, or the beginning of only one name.
std::optional<Mark> markOf(const std::vector<Mark>& marks, const std::string& typed) {
  const auto begins = [&](Mark mark) { return Str_UpperCopy(markText(mark)).starts_with(Str_UpperCopy(typed)); };
  for (const Mark mark : marks)
    if (typed == std::to_string(mark)) return mark;
  return std::ranges::count_if(marks, begins) == 1 ? std::optional(*std::ranges::find_if(marks, begins)) : std::nullopt;
}

void drawMark(const Rect& place, bool inUse) {
  constexpr Color darkGrey = 0x606060;
  if (inUse) Rect_Fill({place.left, place.top, place.right, place.top + 2}, darkGrey);
}
}  // namespace

const char* markText(Mark mark) {
  static constexpr auto texts = ByMark<const char*>({"Pres", "Abs E", "Abs U", "Tdy E", "Tdy U", "Nonm"});
  return texts[mark];
}

std::string halvesText(Halves day) {
  const std::string am = markText(day.am);
  return day.am == day.pm ? am : am + " / " + markText(day.pm);
}

void refuseCode(const ChosenMark& code) {
  WarningBox(Refusal_Text(code.typed, Fmt("The codes are 0 to %d.", code.last)));
}

MarkList::MarkList(ItemId item, Mark last)
    : item_(item),
      list_(item,
            {{"", 1, Align::Right, [](Mark mark) { return std::to_string(mark); }}, {"", 4, Align::Left, markText}}) {
  std::vector<Mark> marks;
  for (int mark = Pres; mark <= last; ++mark) marks.push_back(static_cast<Mark>(mark));
  list_.Show(std::move(marks));
  List_TakeCodes(list_);
  List_Settle(list_, typedIn + item);
}

std::optional<ChosenMark> MarkList::Accept(ItemId hit) const {
  const std::vector<Mark>& marks = list_.Rows();
  const std::string& typed = List_Typed(list_);
  if (hit == typedIn + item_) return ChosenMark{item_, typed, markOf(marks, typed), marks.back()};
  const Mark* clicked = hit == item_ && Dlg_Event().what != DlgEvent::KeyPress ? list_.Selected() : nullptr;
  return clicked ? std::optional(ChosenMark{item_, "", *clicked, marks.back()}) : std::nullopt;
}

void MarkList::Select(std::optional<Mark> mark) {
  List_SelectRow(list_, mark && *mark < List_CountRows(list_) ? *mark : -1);
}

CodeLists::CodeLists(ItemId wholeDayMark, ItemId halvesMark, Mark last)
    : wholeDayMark_(wholeDayMark),
      halvesMark_(halvesMark),
      lists_{MarkList(WholeDay, last), MarkList(Morning, TdyU), MarkList(Afternoon, TdyU)} {
  DlgItem_SetDrawProc(wholeDayMark, [this](const Rect& place) { drawMark(place, wholeDay_); });
  DlgItem_SetDrawProc(halvesMark, [this](const Rect& place) { drawMark(place, !wholeDay_); });
}

void CodeLists::Show(std::optional<Halves> day) {
  wholeDay_ = !day || day->am == day->pm;
  auto& [whole, morning, afternoon] = lists_;
  whole.Select(day && wholeDay_ ? std::optional(day->am) : std::nullopt);
  morning.Select(wholeDay_ ? std::nullopt : std::optional(day->am));
  afternoon.Select(wholeDay_ ? std::nullopt : std::optional(day->pm));
  DlgItem_Redraw(wholeDayMark_);
  DlgItem_Redraw(halvesMark_);
}

std::optional<ChosenMark> CodeLists::Accept(ItemId hit) const {
  for (const MarkList& list : lists_)
    if (const std::optional<ChosenMark> code = list.Accept(hit)) return code;
  return {};
}

Halves CodeLists::Chosen(Halves day, ItemId list, Mark mark) {
  if (day.am == Nonm) day = {};
  if (list != Afternoon) day.am = mark;
  if (list != Morning) day.pm = mark;
  return day;
}

bool CodeLists::HaveCursor() {
  const ItemId item = DlgItem_WithFocus();
  return item >= WholeDay && item <= Afternoon;
}

void CodeLists::MapTab(ItemId hit) {
  for (const ItemId list : {WholeDay, Afternoon}) Dlg_MapKey(Key::Tab, hit, list);
}
}  // namespace attendance
