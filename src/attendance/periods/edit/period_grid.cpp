#include "attendance/periods/edit/period_grid.h"

#include "attendance/daily/code_lists.h"
#include "attendance/periods/reason_texts.h"
#include "platform/dialogs.h"
#include "platform/draw.h"

namespace periods {
namespace {
enum : ItemId { reasonPicker = 1201, allDayList = 2603, allDayLine = 2703, periodsLine, pickedReason = 2716 };
// Of keys, with keysOfAList for each list before.
enum : ItemId { firstDigit = 600, left = 610, right, firstLetter = PeriodGrid::TakenBack + 1 };
constexpr int keysOfAList = 40, digits = 10, letters = 26, reasonsInARow = 16;

// The items of period 0 follow those of period 9.
ItemId listOf(int period) { return period == AllDay ? allDayList : allDayList + (period ? period : SlotCount); }
ItemId reasonBoxOf(int period) { return listOf(period) + 102; }
ItemId labelOf(int period) { return period ? 2500 + period : 2513; }
ItemId keysOf(int period) { return (period - AllDay) * keysOfAList; }

void drawLine(const Rect& place, bool inForce) {
  constexpr Color darkGrey = 0x606060;
  if (inForce) Rect_Fill(place, darkGrey);
}
}  // namespace

PeriodGrid::PeriodGrid() : reasons_(reasonPicker, nullptr, {}, reasonsInARow) {
  for (int period = AllDay; period <= LastPeriodNumber; ++period) {
    RowList<Mark> list(listOf(period), {{"", 0, Align::Left, attendance::markText}});
    list.Show({Pres, AbsE, AbsU, TdyE, TdyU});
    lists_.emplace(period, std::move(list));
    for (int digit = 0; digit < digits; ++digit)
      Dlg_MapKey('0' + digit, keysOf(period) + firstDigit + digit, listOf(period));
    Dlg_MapKey(Key::Space, reasonBoxOf(period), listOf(period));
    Dlg_MapKey(Key::Left, keysOf(period) + left, listOf(period));
    Dlg_MapKey(Key::Right, keysOf(period) + right, listOf(period));
    Dlg_MapKey(Key::Backspace, TakenBack, listOf(period));
  }
  for (int period = LastPeriodNumber + 1; period < SlotCount; ++period)
    for (const ItemId item : {labelOf(period), listOf(period), reasonBoxOf(period)}) DlgItem_Hide(item);
  List_AddRows(reasons_, ReasonsInLegend / reasonsInARow);
  for (int reason = 0; reason < ReasonsInLegend; ++reason)
    List_SetCell(reasons_, {.row = reason / reasonsInARow, .col = reason % reasonsInARow}, std::to_string(reason));
  List_SelectCell(reasons_, {0, 0});
  PickReason();
  DlgItem_SetDrawProc(allDayLine, [this](const Rect& place) { drawLine(place, shown_ && shown_->allDay()); });
  DlgItem_SetDrawProc(periodsLine, [this](const Rect& place) { drawLine(place, shown_ && !shown_->allDay()); });
}

void PeriodGrid::Show(std::optional<PeriodEdit> edit) {
  shown_ = edit;
  for (auto& [period, list] : lists_) {
    const std::optional<PeriodEdit::Entry> entry = edit ? edit->at(period) : std::nullopt;
    List_SelectRow(list, entry ? entry->mark : -1);
    DlgItem_Enable(listOf(period), edit.has_value());
    const bool hasReason = entry && entry->mark != Pres;
    DlgItem_SetTextNoFocus(reasonBoxOf(period), hasReason ? std::to_string(entry->reason) : "");
    DlgItem_Enable(reasonBoxOf(period), hasReason);
  }
  DlgItem_Redraw(allDayLine);
  DlgItem_Redraw(periodsLine);
}

std::optional<PeriodGrid::TypedMark> PeriodGrid::Typed(ItemId hit) const {
  for (int period = AllDay; period <= LastPeriodNumber; ++period)
    if (const int digit = hit - keysOf(period) - firstDigit; digit >= 0 && digit < digits)
      return TypedMark{period, static_cast<char>('0' + digit),
                       digit <= TdyU ? std::optional(static_cast<Mark>(digit)) : std::nullopt};
    else if (const int letter = hit - keysOf(period) - firstLetter; letter >= 0 && letter < letters)
      return TypedMark{period, static_cast<char>('A' + letter), {}};
  return {};
}

void PeriodGrid::TakeLetters(std::optional<int> in) {
  for (int period = AllDay; period <= LastPeriodNumber; ++period)
    for (int letter = 0; letter < letters; ++letter)
      Dlg_MapKey('A' + letter, period == in ? keysOf(period) + firstLetter + letter : 0, listOf(period));
}

std::optional<int> PeriodGrid::PeriodOf(ItemId hit) {
  for (int period = AllDay; period <= LastPeriodNumber; ++period)
    if (hit == listOf(period) || hit == reasonBoxOf(period)) return period;
  return {};
}

std::optional<PeriodEdit> PeriodGrid::Accept(ItemId hit) {
  if (hit == reasonPicker) PickReason();
  if (!shown_) return {};
  for (const auto& [period, list] : lists_) {
    if (hit == keysOf(period) + left) DlgItem_SelectText(listOf(std::max(period - 1, AllDay)));
    if (hit == keysOf(period) + right) DlgItem_SelectText(listOf(std::min(period + 1, int{LastPeriodNumber})));
    if (hit == listOf(period) && list.Selected()) return Chosen(period, *list.Selected());
    if (hit == listOf(period)) Show(shown_);
    if (hit == reasonBoxOf(period)) {
      Select(period);  // where the next number can be typed
      if (shown_->at(period).value_or(PeriodEdit::Entry{}).mark == Pres) return {};
      PeriodEdit edit = *shown_;
      edit.setReason(period, reason_);
      return edit;
    }
  }
  return {};
}

void PeriodGrid::Select(int period) { DlgItem_SelectText(listOf(period)); }

std::optional<PeriodEdit> PeriodGrid::Chosen(int period, Mark mark) const {
  if (const auto entry = shown_->at(period); entry && entry->mark == mark) return {};
  PeriodEdit edit = *shown_;
  edit.choose(period, mark);
  return edit;
}

void PeriodGrid::PickReason() {
  if (const ListCell cell = List_SelectedCell(reasons_); cell.row >= 0) reason_ = cell.row * reasonsInARow + cell.col;
  DlgItem_SetTextNoFocus(pickedReason, reasonChoice(reason_));
}
}  // namespace periods
