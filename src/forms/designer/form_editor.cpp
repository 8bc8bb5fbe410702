#include "forms/designer/form_editor.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>
#include <set>
#include <utility>

namespace {
constexpr int grip = 4;  // how near an edge or corner counts as on it

Rect ordered(Point a, Point b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x) + 1, std::max(a.y, b.y) + 1};
}
bool touches(const Rect& a, const Rect& b) {
  return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}
bool holds(const Rect& outer, const Rect& inner) {
  return outer.left <= inner.left && outer.top <= inner.top && inner.right <= outer.right &&
         inner.bottom <= outer.bottom;
}
Rect handle(const Rect& r) { return {r.right - 5, r.bottom - 5, r.right + 3, r.bottom + 3}; }

// A group's box is taken by its border: the items inside must stay within reach.
bool touchesItem(const Rect& r, bool box, const Rect& by) {
  if (!touches(r, by)) return false;
  return !box || !holds({r.left + grip, r.top + grip, r.right - grip, r.bottom - grip}, by);
}

constexpr Rect envelopeWindow{90, 723, 270, 774};

Rect onPaper(const Form& form, const Rect& r) {  // where it can still be printed
  const Rect paper = PaperRect(form);
  return moved(r, std::min(0, paper.right - FormMargin - r.right), std::min(0, paper.bottom - FormMargin - r.bottom));
}

int widthOf(const FormItem& item, std::string_view words, int enlarged) {
  const int dotsPerInch = 96 * enlarged;
  Text_SetLogFont(item.font, item.pointSize * 10 * enlarged);
  return (Text_PixelWidth(words) * FormUnitsPerInch + dotsPerInch - 1) / dotsPerInch;
}
}  // namespace

FormEditor::FormEditor(Form& form) : form_(form) {}

int FormEditor::add(FormItem added) {
  if (UsedSlots(form_) + SlotsOf(added) > MaxFormItems) return -1;
  auto free = std::ranges::find(form_.items, -1, &FormItem::kind);
  if (free == form_.items.end()) free = form_.items.insert(free, FormItem{});
  *free = std::move(added);
  form_.changed = true;
  return new_.emplace_back(static_cast<int>(free - form_.items.begin()));
}

int FormEditor::add(const FormChoice& choice, Rect at) {
  FormItem added = styled(choice.kind->number, at);
  added.customField = choice.customField;
  if (choice.kind->text) added.text = choice.kind->text;
  return add(std::move(added));
}

FormItem FormEditor::styled(int kind, Rect at) const {
  return {.kind = kind, .rect = at, .font = style.font, .pointSize = style.pointSize, .alignment = style.alignment};
}

void FormEditor::addAll(Point corner, std::span<const FormItem> items) {
  const bool withBox = std::ranges::any_of(items, [&](const FormItem& i) { return IsBox(form_.type, i); });
  for (FormItem placed : items) {
    const bool leftOut = withBox && !IsBox(form_.type, placed);
    placed.rect = moved(placed.rect, corner.x, corner.y);
    placed.font = style.font;
    if (add(std::move(placed)) < 0) return;
    if (leftOut) new_.pop_back();
  }
}

void FormEditor::selectNew() {
  selected_ = std::exchange(new_, {});
  std::ranges::sort(selected_);
}

int FormEditor::newGroup() const {
  int highest = 0;
  for (const FormItem& i : form_.items)
    if (isGroup(i)) highest = std::max(highest, i.group.id);
  for (const auto& [place, i] : form_.unseen.parts)
    if (isGroup(i)) highest = std::max(highest, i.group.id);
  return highest + 1;
}

const FormItem* FormEditor::boxAround(const Rect& r) const {
  const auto box =
      std::ranges::find_if(form_.items, [&](const FormItem& i) { return IsBox(form_.type, i) && holds(i.rect, r); });
  return box == form_.items.end() ? nullptr : &*box;
}

bool FormEditor::hasMailingLabel() const {
  return form_.type.mailingLabel >= 0 &&
         std::ranges::find(form_.items, form_.type.mailingLabel, &FormItem::kind) != form_.items.end();
}

void FormEditor::setMailingLabel(bool wanted) {
  form_.changed = true;
  if (!wanted) {
    for (int slot = 0; slot < std::ssize(form_.items); ++slot)
      if (item(slot).kind == form_.type.mailingLabel) {
        item(slot) = {};
        std::erase(selected_, slot);
      }
  } else if (!hasMailingLabel()) {
    const Rect at = onPaper(form_, envelopeWindow);
    add({.kind = form_.type.mailingLabel, .rect = at, .font = style.font, .alignment = AlignedLeft});
    selectNew();
  }
}

void FormEditor::setPaper(int orientation, int size) {
  const Rect usual = onPaper(form_, envelopeWindow);
  form_.orientation = orientation;
  form_.size = size;
  for (FormItem& i : form_.items)
    if (i.kind >= 0 && i.kind == form_.type.mailingLabel)
      i.rect = onPaper(form_, i.rect == usual ? envelopeWindow : i.rect);
}

int FormEditor::hit(Point p) const {
  const Rect point{p.x, p.y, p.x + 1, p.y + 1};
  for (int slot = static_cast<int>(form_.items.size()) - 1; slot >= 0; --slot) {
    const FormItem& i = item(slot);
    if (i.kind >= 0 && (touchesItem(i.rect, IsBox(form_.type, i), point) || handle(i.rect).contains(p))) return slot;
  }
  return -1;
}

void FormEditor::press(Point p, bool shift, bool alt) {
  const int slot = hit(p);
  if (slot < 0) {
    if (!shift) selected_.clear();
    drag_ = {Drag::Band, -1, p, {}};
    return;
  }
  if (shift)
    toggle(slot);
  else if (!isSelected(slot))
    selected_ = {slot};
  if (alt) {
    sendToBack(slot);
    selected_.clear();
    return;
  }
  const Rect& r = item(slot).rect;
  const bool corner = std::abs(p.x - r.right) <= grip && std::abs(p.y - r.bottom) <= grip;
  drag_ = {corner ? Drag::Resize : Drag::Move, slot, p, r};
}

Rect FormEditor::drag(Point p) {
  if (!drag_) return {};
  const int dx = p.x - drag_->from.x, dy = p.y - drag_->from.y;
  const Rect& r = drag_->rect;
  switch (drag_->what) {
    case Drag::Band: return ordered(drag_->from, p);
    case Drag::Move: return moved(r, dx, dy);
    case Drag::Resize: break;
  }
  return {r.left, r.top, std::max(r.left + 1, r.right + dx), std::max(r.top + 1, r.bottom + dy)};
}

bool FormEditor::release(Point p, const Rect& visible) {
  if (!drag_) return true;
  const Rect outline = drag(p);
  const Drag was = *std::exchange(drag_, {});
  const int dx = p.x - was.from.x, dy = p.y - was.from.y;
  form_.changed = true;
  if (was.what == Drag::Band) {
    selectBand(outline);
  } else if (was.what == Drag::Resize) {
    if (touches(outline, visible))
      for (const int slot : selected_) {
        Rect& r = item(slot).rect;
        r.right = std::max(r.left + 1, r.right + dx);
        r.bottom = std::max(r.top + 1, r.bottom + dy);
      }
  } else if (touches(outline, visible)) {
    return move(dx, dy);
  } else {
    item(was.slot) = {};
    std::erase(selected_, was.slot);
  }
  return true;
}

void FormEditor::selectBand(const Rect& band) {
  for (int slot = 0; slot < std::ssize(form_.items); ++slot)
    if (const FormItem& i = item(slot); i.kind >= 0 && touchesItem(i.rect, IsBox(form_.type, i), band)) toggle(slot);
}

void FormEditor::sendToBack(int slot) {
  std::rotate(form_.items.begin(), form_.items.begin() + slot, form_.items.begin() + slot + 1);
  std::erase_if(form_.items, [](const FormItem& i) { return i.kind < 0; });  // what comes next lies on top
  form_.changed = true;
}

bool FormEditor::isSelected(int slot) const { return std::ranges::binary_search(selected_, slot); }

void FormEditor::toggle(int slot) {
  const auto at = std::ranges::lower_bound(selected_, slot);
  if (at != selected_.end() && *at == slot)
    selected_.erase(at);
  else
    selected_.insert(at, slot);
}

void FormEditor::selectAll() {
  selected_.clear();
  for (int slot = 0; slot < std::ssize(form_.items); ++slot)
    if (item(slot).kind >= 0) selected_.push_back(slot);
}

// The selected items, and with a box its whole group. None: a group forbids it. Items of two groups don't move
// together, and without its box no item leaves it.
std::optional<std::vector<int>> FormEditor::movable(int dx, int dy) const {
  std::optional<int> group;
  bool withBox = false;
  for (const int slot : selected_) {
    const FormItem& i = item(slot);
    if (!isGroup(i)) continue;
    if (group.value_or(i.group.id) != i.group.id) return {};
    group = i.group.id;
    withBox = withBox || IsBox(form_.type, i);
  }
  if (!group) return selected_;
  const auto inGroup = [&](const FormItem& i) { return isGroup(i) && i.group.id == *group; };
  std::vector<int> moving;
  if (withBox) {
    for (int slot = 0; slot < std::ssize(form_.items); ++slot)
      if (isSelected(slot) || inGroup(item(slot))) moving.push_back(slot);
    return moving;
  }
  const auto box =
      std::ranges::find_if(form_.items, [&](const FormItem& i) { return inGroup(i) && IsBox(form_.type, i); });
  if (box != form_.items.end())
    for (const int slot : selected_)
      if (isGroup(item(slot)) && !holds(box->rect, moved(item(slot).rect, dx, dy))) return {};
  return selected_;
}

bool FormEditor::move(int dx, int dy) {
  const auto moving = movable(dx, dy);
  if (!moving) return false;
  std::set<int> groups;
  for (const int slot : *moving) {
    item(slot).rect = moved(item(slot).rect, dx, dy);
    if (IsBox(form_.type, item(slot))) groups.insert(item(slot).group.id);
  }
  for (auto& [place, i] : form_.unseen.parts)
    if (isGroup(i) && groups.contains(i.group.id)) i.rect = moved(i.rect, dx, dy);
  form_.changed = true;
  return true;
}

void FormEditor::align(Edge edge) {
  if (selected_.empty()) return;
  const Rect to = item(selected_.front()).rect;
  for (const int slot : selected_) {
    Rect& r = item(slot).rect;
    switch (edge) {
      case Edge::Top: r = moved(r, 0, to.top - r.top); break;
      case Edge::Bottom: r = moved(r, 0, to.bottom - r.bottom); break;
      case Edge::Left: r = moved(r, to.left - r.left, 0); break;
      case Edge::Right: r = moved(r, to.right - r.right, 0); break;
    }
  }
  form_.changed = true;
}

bool FormEditor::duplicate(bool right) {
  if (selected_.empty()) return true;
  new_.clear();
  const Rect first = item(selected_.front()).rect;
  const int dx = right ? first.width() + 1 : 0, dy = right ? 0 : first.height() + 1;
  bool room = true;
  for (const int slot : std::vector(selected_)) {
    if (isGroup(item(slot))) continue;
    FormItem copy = item(slot);
    copy.rect = moved(copy.rect, dx, dy);
    if (const ItemKind* kind = FindKind(form_.type, copy.kind); kind && kind->step) kind->step(form_, copy, right);
    room = add(std::move(copy)) >= 0 && room;
  }
  selectNew();
  return room;
}

void FormEditor::remove() {
  std::set<int> groups;
  for (const int slot : selected_)
    if (IsBox(form_.type, item(slot))) groups.insert(item(slot).group.id);
  for (int slot = 0; slot < std::ssize(form_.items); ++slot)
    if (isSelected(slot) || (isGroup(item(slot)) && groups.contains(item(slot).group.id))) item(slot) = {};
  std::erase_if(form_.unseen.parts,
                [&](const auto& part) { return isGroup(part.second) && groups.contains(part.second.group.id); });
  selected_.clear();
  form_.changed = true;
}

void FormEditor::fitText() {
  for (const int slot : selected_) {
    FormItem& i = item(slot);
    const bool fits = IsTextItem(form_.type, i) ? i.text.has_value() : FindKind(form_.type, i.kind)->lookUp != nullptr;
    const std::string words = fits ? SurfaceText(form_, i) : "";
    if (words.empty()) continue;
    // The screen has a font in whole dots only, paper in its true size: ten times as large shows that.
    i.rect.right = i.rect.left + 4 + std::max(widthOf(i, words, 1), widthOf(i, words, 10));
  }
  Text_SetFontSet("Arial", 80);  // as others expect to measure
  form_.changed = true;
}

// Other programs that read the form end a line with two characters and a value at a bar.
void FormEditor::setText(std::string_view typed) {
  if (selected_.size() != 1 || !IsTextItem(form_.type, item(selected_.front()))) return;
  std::string text;
  for (const char c : typed) {
    if (c == '\n' && !text.ends_with('\r')) text += '\r';
    if (c != '|' && c != '\t' && c != '\x1C') text += c;
  }
  constexpr const char* noBreakSpace = "\xA0";  // stored blanks get lost, and an item without words says "Text"
  if (text.find_first_not_of(" \r\n") == text.npos) text = noBreakSpace;
  item(selected_.front()).text = std::move(text);
  form_.changed = true;
}

void FormEditor::setFont(const LogFont& font, int points) {
  style.font = font;
  style.pointSize = points;
  for (const int slot : selected_)
    if (!isShape(item(slot))) {
      item(slot).font = font;
      item(slot).pointSize = points;
    }
  form_.changed = true;
}

void FormEditor::setAlignment(int alignment) {
  style.alignment = alignment;
  for (const int slot : selected_)
    if (!isShape(item(slot))) item(slot).alignment = alignment;
  form_.changed = true;
}

void FormEditor::setFrame(int frame) {
  change([&](FormItem& i) { i.frame = frame; });
}

void FormEditor::change(const std::function<void(FormItem&)>& edit) {
  for (const int slot : selected_) edit(item(slot));
  form_.changed = true;
}
