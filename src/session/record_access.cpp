#include "session/record_access.h"

#include <bit>

#include "platform/alerts.h"
#include "platform/draw.h"
#include "platform/find_field.h"

namespace {
constexpr unsigned pausesBetweenLooks = 4;  // two seconds
}

void ReadOnly_Show(ItemId mark, std::string why, const std::string& name) {
  DlgItem_Show(mark, !why.empty());
  DlgItem_SetDrawProc(mark, [name, rest = why.substr(name.size())](const Rect& r) {
    constexpr Color red = 0xB00020;
    constexpr const char* text = "READ-ONLY";
    if (rest.empty()) return;
    Text_SetFontSet("Arial", 90);
    Text_SetFace(Bold);
    Text_SetColor(red);
    Text_Draw(2, 3, text);
    const int after = Text_PixelWidth(text) + 10;
    Text_SetFace(Plain);
    const int room = r.width() - after;
    Text_Draw(after, 3, Text_TruncateToWidth(room - Text_PixelWidth(rest), name) + Text_TruncateToWidth(room, rest));
  });
  DlgItem_Redraw(mark);
}

std::string ReadOnly_ByRight(Right right, const char* data) {
  return MayChange(right) ? "" : Fmt("You may not change %s.", data);
}

void RecordAccess::show(bool isHeld, const TableName& table, std::int64_t key) {
  isAsShown_ = {};
  const Key before = std::exchange(shown_, {&table, key});
  if (isHeld || before != shown_) pauses_ = 0;
  isHeld_ = isHeld;
  const std::optional<Key> held = isHeld ? std::optional(shown_) : std::nullopt;
  isNoted_ = isNoted_ && held == held_;
  held_ = held;
  holder_ = !isHeld && MayChange(kind_.right) ? HolderOf(table, key) : "";
  setMark();
}

void RecordAccess::showFree(std::function<bool()> isAsShown) {
  clear();
  isAsShown_ = std::move(isAsShown);
  held_.reset();
  isNoted_ = false;  // the note ends in the next pause
}

void RecordAccess::showFree(const TableName& table, std::int64_t key, std::function<bool()> isAsShown) {
  show(false, table, key);
  if (MayChange(kind_.right) && holder_.empty())
    showFree([=, &table] { return isAsShown() && HolderOf(table, key).empty(); });
}

void RecordAccess::clear() {
  isHeld_ = true;
  isAsShown_ = {};
  holder_.clear();
  setMark();
}

void RecordAccess::leave() {
  note_.clear();
  held_.reset();
}

bool RecordAccess::pause() {
  constexpr unsigned pausesBetweenChanges = 10;  // of a free record
  if (!std::exchange(isNoted_, true)) held_ ? note_.put(*held_->first, held_->second) : note_.clear();
  if (isAsShown_) return FindField_HasCursor() && ++pauses_ % pausesBetweenChanges == 0 && !isAsShown_();
  const bool looks = !isHeld_ && MayChange(kind_.right) && ++pauses_ % pausesBetweenLooks == 0;
  if (!looks) return false;
  // Whoever only passed by has left no note. That is seen after 2, 4, 8... seconds, as each time disturbs the user.
  const bool mayBeFree = holder_.empty() && (kind_.hasNamelessHolders || std::has_single_bit(pauses_));
  return mayBeFree || HolderOf(*shown_.first, shown_.second) != holder_;
}

std::string RecordAccess::whyReadOnly() const {
  if (isHeld_) return "";
  if (!MayChange(kind_.right)) return ReadOnly_ByRight(kind_.right, kind_.data);
  return (holder_.empty() ? "Another user" : holder_) + Fmt(" has %s open.", kind_.record);
}

void RecordAccess::tellChanged() const {
  if (FindField_HasCursor()) return;
  WarningBox(Fmt("Someone else has changed %s meanwhile.  Please look again before you type.", kind_.record));
}

void RecordAccess::refuse() {
  Alert_ReadOnlyRecord(kind_.right, *shown_.first, shown_.second);
  pauses_ |= pausesBetweenLooks - 1;  // he will try again, so look in the next pause
}
