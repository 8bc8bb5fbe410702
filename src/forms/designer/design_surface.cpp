#include "forms/designer/design_surface.h"

#include <algorithm>
#include <utility>

#include "forms/form_page.h"
#include "platform/dialogs.h"
#include "platform/surface.h"

namespace {
constexpr int dotsPerInch = 96, border = 8;  // around the paper
constexpr Color desk = 0x9A9A9A, paper = 0xFFFFFF, margin = 0xDCE6F0, repeated = 0xE4E4E4, dragged = 0x2F6FD0,
                note = 0xFFFFDC;

int toDots(int units) { return units * dotsPerInch / FormUnitsPerInch; }
int toUnits(int dots) {  // rounds down, also left of the paper
  const int scaled = dots * FormUnitsPerInch;
  return scaled / dotsPerInch - (scaled % dotsPerInch < 0);
}
Rect shrunk(const Rect& r, int by) { return {r.left + by, r.top + by, r.right - by, r.bottom - by}; }
}  // namespace

DesignSurface::DesignSurface(const Form& form, const FormEditor& editor, ItemId item, ItemId across, ItemId down)
    : form_(form), editor_(editor), item_(item) {
  Surface_Connect(item, across, down);
  DlgItem_TrackMouse(item);
  DlgItem_SetDrawProc(item, [this](const Rect& area) { draw(area); });
  layoutChanged();
}

Point DesignSurface::toPage(Point p) const {
  const Rect seen = Surface_Visible(item_);
  return {toUnits(p.x + seen.left - border) + whole_.left, toUnits(p.y + seen.top - border) + whole_.top};
}
Rect DesignSurface::toItem(const Rect& r) const {
  const Rect seen = Surface_Visible(item_);
  const int x = border - seen.left - toDots(whole_.left), y = border - seen.top - toDots(whole_.top);
  return {toDots(r.left) + x, toDots(r.top) + y, toDots(r.right) + x, toDots(r.bottom) + y};
}
Rect DesignSurface::toScreen(const Rect& r) {
  return {toDots(r.left), toDots(r.top), toDots(r.right), toDots(r.bottom)};
}
Rect DesignSurface::wordsIn(const Rect& r) { return {r.left + toDots(2), r.top + 1, r.right, r.bottom - 1}; }
Rect DesignSurface::visible() const {
  const Rect seen = Surface_Visible(item_);
  const Point from = toPage({0, 0}), to = toPage({seen.width(), seen.height()});
  return {from.x, from.y, to.x, to.y};
}

// What is outside the paper stays within reach.
void DesignSurface::layoutChanged() {
  const Rect paper = PaperInItems(form_);
  Rect whole = paper;
  for (const FormItem& item : form_.items) {
    if (item.kind < 0) continue;
    const Rect& r = item.rect;
    whole.right = std::max(whole.right, r.right);
    whole.bottom = std::max(whole.bottom, r.bottom);
    if (r.right <= paper.left) whole.left = std::min(whole.left, r.left);
    if (r.bottom <= paper.top) whole.top = std::min(whole.top, r.top);
  }
  const Rect before = std::exchange(whole_, whole);
  if (whole != before)
    Surface_SetSize(item_, {toDots(whole.width()) + 2 * border, toDots(whole.height()) + 2 * border});
  redraw();
}
void DesignSurface::setOutline(std::optional<Rect> outline) {
  outline_ = outline;
  redraw();
}
void DesignSurface::reveal(const Rect& r) {
  const Rect seen = Surface_Visible(item_), at = toItem(r);
  Surface_Show(item_, {at.left + seen.left, at.top + seen.top, at.right + seen.left, at.bottom + seen.top});
}
void DesignSurface::redraw() { DlgItem_Redraw(item_); }
void DesignSurface::takeKeys() { Surface_Focus(item_); }

void DesignSurface::draw(const Rect& area) const {
  Rect_Fill(area, desk);
  const Rect sheet = toItem(PaperInItems(form_));
  Rect_Fill(shrunk(sheet, -1), PenGray);
  Rect_Fill(sheet, paper);
  Pen_SetColor(margin);
  Rect_Frame(shrunk(sheet, toDots(FormMargin)));
  for (int slot = 0; slot < std::ssize(form_.items); ++slot)
    if (const FormItem& item = form_.items[static_cast<std::size_t>(slot)]; item.kind >= 0)
      drawItem(item, editor_.isSelected(slot));
  drawWhose();
  if (!outline_) return;
  Pen_SetColor(dragged);
  Rect_Frame(toItem(*outline_));
}

void DesignSurface::drawItem(const FormItem& item, bool selected) const {
  const FormType& type = form_.type;
  const Rect place = toItem(item.rect);
  Rect text = wordsIn(place);
  if (item.kind == type.mailingLabel) text = moved(text, 0, -toDots(FormPrintsBelow));  // it prints exactly where it is
  const bool inGroup = item.kind == type.group, box = IsBox(type, item);
  const bool line = IsLine(type, item);
  if (inGroup && !box) drawRepeats(item, line ? place : text);
  Pen_SetColor(PenBlack);
  if (line)
    Rect_Fill({place.left, place.top, place.right, place.top + std::max(1, toDots(item.rect.height()))}, PenBlack);
  Text_SetLogFont(item.font, item.pointSize * 10);
  if (IsCheckbox(type, item)) text.left += DrawCheckboxGlyph(text, true);
  if (FindKind(type, item.kind)->lookUp) text.bottom += toDots(roomBelow(form_, item));  // a name, as it is printed
  (IsTextItem(type, item) ? drawWords : drawValue)(item, text, SurfaceText(form_, item));
  if (box) Pen_SetColor(PenLightGray);
  if (item.frame || selected) Pen_SetColor(PenBlack);
  if (item.frame || selected || box || item.kind == type.rectangle) Rect_Frame(place);
  if (selected) Rect_Fill({place.right - 5, place.bottom - 5, place.right + 3, place.bottom + 3}, PenBlack);
}

// A note below the selected results says what they are for, if that is the same for all.
void DesignSurface::drawWhose() const {
  std::string whose;
  Rect at;
  for (const int slot : editor_.selected()) {
    const FormItem& item = form_.items[static_cast<std::size_t>(slot)];
    const ItemKind* kind = FindKind(form_.type, item.kind);
    const std::string text = kind->whose ? kind->whose(form_, item) : "";
    if (text.empty()) continue;
    if (whose.empty()) at = toItem(item.rect);
    if (!whose.empty() && text != whose) return;
    whose = text;
  }
  if (whose.empty()) return;
  constexpr int room = 4;
  Text_SetFontSet("Arial", 80);
  const Rect seen = Surface_Visible(item_);
  const int width = Text_PixelWidth(whose) + 2 * room, height = Text_GetMetrics().lineHeight() + room;
  const int left = std::max(0, std::min(at.left, seen.width() - width));
  const int top = at.bottom + room + height < seen.height() ? at.bottom + room : at.top - room - height;
  const Rect place{left, top, left + width, top + height};
  Rect_Fill(place, note);
  Pen_SetColor(PenBlack);
  Rect_Frame(place);
  Text_Draw(place.left + room, place.top + room / 2, whose);
}

void DesignSurface::drawRepeats(const FormItem& item, const Rect& text) const {
  const double dots = static_cast<double>(dotsPerInch) / FormUnitsPerInch;
  forRepeats(form_, item.group, text, dots, [](int, const Rect& place) { Rect_Fill(place, repeated); });
}
