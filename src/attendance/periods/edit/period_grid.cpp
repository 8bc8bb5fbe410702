#include "attendance/periods/edit/period_grid.h"

#include "attendance/periods/reason_texts.h"
#include "platform/dialogs.h"
#include "platform/draw.h"

namespace periods {
namespace {
enum : ItemId { reasonPicker = 1201, allDayList = 2603, allDayLine = 2703, periodsLine, pickedReason = 2716 };
enum : ItemId { left = 5000, right = 6000 };  // hits of keys; plus the list
constexpr int reasonsInARow = 16;

// The items of period 0 follow those of period 9.
ItemId listOf(int period) { return period == AllDay ? allDayList : allDayList + (period ? period : SlotCount); }
ItemId reasonBoxOf(int period) { return listOf(period) + 102; }
ItemId labelOf(int period) { return period ? 2500 + period : 2513; }

void drawLine(const Rect& place, bool inForce) {
  constexpr Color darkGrey = 0x606060;
  if (inForce) Rect_Fill(place, darkGrey);
}
}  // namespace

PeriodGrid::PeriodGrid() : reasons_(reasonPicker, nullptr, {}, reasonsInARow) {
  for (int period = AllDay; period <= LastPeriodNumber; ++period) {
    const ItemId list = listOf(period);
    lists_.try_emplace(period, list, TdyU);
    Dlg_MapKey(Key::Space, reasonBoxOf(period), list);
    Dlg_MapKey(Key::Left, left + list, list);
    Dlg_MapKey(Key::Right, right + list, list);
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
    list.Select(entry ? std::optional(entry->mark) : std::nullopt);
    DlgItem_Enable(listOf(period), edit.has_value());
    const bool hasReason = entry && entry->mark != Pres;
    DlgItem_SetTextNoFocus(reasonBoxOf(period), hasReason ? std::to_string(entry->reason) : "");
    DlgItem_Enable(reasonBoxOf(period), hasReason);
  }
  DlgItem_Redraw(allDayLine);
  DlgItem_Redraw(periodsLine);
}

std::optional<PeriodGrid::Choice> PeriodGrid::Accept(ItemId hit) {
  if (hit == reasonPicker) PickReason();
  for (const auto& [period, list] : lists_) {
    if (hit == left + listOf(period)) GoTo(std::max(period - 1, AllDay));
    if (hit == right + listOf(period)) GoTo(std::min(period + 1, int{LastPeriodNumber}));
    const std::optional<attendance::ChosenMark> mark = list.Accept(hit);
    if (mark || hit == reasonBoxOf(period)) return Choice{period, mark, reason_};
  }
  return {};
}

void PeriodGrid::GoTo(int period) { DlgItem_SelectText(listOf(period)); }

bool PeriodGrid::HasCursor() {
  const ItemId item = DlgItem_WithFocus();
  return item >= allDayList && item <= listOf(0);
}

void PeriodGrid::PickReason() {
  if (const ListCell cell = List_SelectedCell(reasons_); cell.row >= 0) reason_ = cell.row * reasonsInARow + cell.col;
  DlgItem_SetTextNoFocus(pickedReason, reasonChoice(reason_));
}
}  // namespace periods
