#include "session/record_access.h"

#include "platform/draw.h"

RecordAccess::RecordAccess(const Kind& kind) : kind_(kind) {
  DlgItem_SetDrawProc(kind_.mark, [this](const Rect& r) { draw(r); });
}

void RecordAccess::show(bool isHeld, const TableName& table, std::int64_t key) {
  shown_ = {&table, key};
  isHeld_ = isHeld;
  const std::vector<Key> held(isHeld ? 1 : 0, shown_);
  isNoted_ = isNoted_ && held == held_;
  held_ = held;
  if (!isHeld) notes_.clear();  // or it could be ours that is found
  holder_ = !isHeld && MayChange(kind_.right) ? HolderOf(table, key) : "";
  setMark();
}

void RecordAccess::holdsToo(const TableName& table, std::int64_t key) {
  held_.emplace_back(&table, key);
  isNoted_ = false;
}

void RecordAccess::clear() {
  isHeld_ = true;
  holder_.clear();
  setMark();
}

bool RecordAccess::pause() {
  constexpr int pausesBetweenLooks = 4;  // two seconds
  if (!std::exchange(isNoted_, true)) {
    notes_.resize(held_.size());
    for (auto note = notes_.begin(); const auto& [table, key] : held_) (note++)->put(*table, key);
  }
  const bool looks = !isHeld_ && MayChange(kind_.right) && ++pauses_ % pausesBetweenLooks == 0;
  return looks && HolderOf(*shown_.first, shown_.second) != holder_;
}

std::string RecordAccess::whyReadOnly() const {
  if (isHeld_) return "";
  if (!MayChange(kind_.right)) return Fmt("You may not change %s.", kind_.data);
  return (holder_.empty() ? "Another user" : holder_) + Fmt(" has this %s open.", kind_.record);
}

std::string RecordAccess::whoHasItNow() const {
  for (const auto& [table, key] : held_)
    if (std::string holder = HolderOf(*table, key); !holder.empty()) return holder;
  return "Another user";
}

void RecordAccess::setMark() {
  DlgItem_Show(kind_.mark, !isHeld_);
  DlgItem_Redraw(kind_.mark);
}

void RecordAccess::draw(const Rect& r) const {
  if (isHeld_) return;
  constexpr Color red = 0xB00020;
  constexpr const char* text = "READ-ONLY";
  Text_SetFontSet("Arial", 90);
  Text_SetFace(Bold);
  Text_SetColor(red);
  Text_Draw(2, 3, text);
  const int after = Text_PixelWidth(text) + 10;
  Text_SetFace(Plain);
  Text_Draw(after, 3, Text_TruncateToWidth(r.width() - after, whyReadOnly()));
}
