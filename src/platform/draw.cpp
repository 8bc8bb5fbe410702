#include "platform/draw.h"

#include <algorithm>
#include <cmath>

#include "platform/drawing.h"

namespace {

// The height of a font's characters, in whole units of the device.
int Pixels(int tenthsOfPoint, int dpi) { return std::max(1, static_cast<int>(tenthsOfPoint * dpi / 72 / 10.0 + 0.5)); }

const FontMeasures& Font() { return Font_Measures(Drawing_Now().font); }

std::int64_t Advance(std::string_view text) {  // in 1/64 units
  const auto& advances = Font().advances;
  std::int64_t sum = 0;
  for (const char c : text) sum += advances[static_cast<unsigned char>(c)];
  return sum;
}

void UseFontSet(FontLook look, bool faces) {
  Drawing& now = Drawing_Now();
  now.set = std::move(look);
  now.faces = faces;
  now.fonts = {};
  Text_SetFace(now.face);
}

// How many of the characters fit, at least one.
std::size_t Fitting(int width, std::string_view text) {
  std::size_t count = 0;
  for (std::int64_t room = width * 64LL; count < text.size(); ++count)
    if ((room -= Advance(text.substr(count, 1))) < 0) return std::max<std::size_t>(count, 1);
  return count;
}

template <class Record>
void Add(Record record) {
  if (Page* page = Drawing_Now().page) page->items.emplace_back(std::move(record));
}

}  // namespace

Drawing::Drawing(int dotsPerInch, Page* on)
    : dpi(dotsPerInch),
      page(on),
      set{.family = "Arial", .pixels = Pixels(80, dpi)},
      font(Font_Find(set)),
      penWidth(std::max(1, static_cast<int>(dpi * 0.015))) {}

Drawing& Drawing_Now() {
  static Drawing now;
  return now;
}

void Text_SetFontSet(std::string_view family, int tenthsOfPoint) {
  UseFontSet({.family = std::string(family), .pixels = Pixels(tenthsOfPoint, Drawing_Now().dpi)}, true);
}

void Text_SetLogFont(const LogFont& font, int tenthsOfPoint) {
  UseFontSet({.family = font.faceName.empty() ? "Arial" : font.faceName.str(),
              .pixels = Pixels(tenthsOfPoint, Drawing_Now().dpi),
              .weight = font.weight ? std::clamp(font.weight, 1, 1000) : 400,
              .italic = font.italic != 0,
              .underline = font.underline != 0,
              .strikeOut = font.strikeOut != 0},
             false);
}

void Text_SetFace(Face face) {
  Drawing& now = Drawing_Now();
  now.face = face == Bold || face == Italic || face == Underline ? face : Plain;
  std::optional<FontId>& font = now.fonts[now.face];
  if (font) {
    now.font = *font;
    return;
  }
  FontLook look = now.set;
  if (now.faces) {
    look.weight = now.face == Bold ? 700 : 400;
    look.italic = now.face == Italic;
    look.underline = now.face == Underline;
  }
  font = now.font = Font_Find(look);
}

void Text_SetColor(Color color) { Drawing_Now().textColor = color; }

TextMetrics Text_GetMetrics() { return Font().metrics; }

int Text_PixelWidth(std::string_view text) { return static_cast<int>((Advance(text) + 63) / 64); }

std::string Text_TruncateToWidth(int width, std::string_view text, bool middle) {
  if (Text_PixelWidth(text) <= width) return std::string(text);
  const std::string_view dots = "...";
  const std::size_t length = text.size();
  std::vector<std::int64_t> until(length + 1);  // the width of the first i characters
  for (std::size_t i = 0; i < length; ++i) until[i + 1] = until[i] + Advance(text.substr(i, 1));
  const std::int64_t room = width * 64LL - Advance(dots);
  for (std::size_t cut = 1; cut < length; ++cut) {
    const std::size_t keep = middle ? (length - cut) / 2 : length - cut, rest = keep + cut;
    if (until[keep] + until[length] - until[rest] > room) continue;
    if (middle && length - cut + dots.size() >= 256) break;  // such a long text stays whole
    return std::string(text.substr(0, keep)).append(dots).append(text.substr(rest));
  }
  return std::string(text);
}

std::vector<std::string> Text_WrapToWidth(int width, std::string_view text) {
  std::vector<std::string> lines;
  while (!text.empty()) {
    std::string_view line = text.substr(0, text.find_first_of("\r\n"));
    text.remove_prefix(line.size());
    text.remove_prefix(text.starts_with("\r\n") ? 2 : text.empty() ? 0 : 1);
    for (;;) {
      const std::size_t fitting = Fitting(width, line);
      if (fitting >= line.size()) break;
      const std::size_t blank = line.find_last_of(' ', fitting);
      const std::size_t cut =
          blank == line.npos || blank == 0 ? fitting : blank;  // a word longer than the line is broken
      lines.emplace_back(line.substr(0, cut));
      line.remove_prefix(std::min(line.find_first_not_of(' ', cut), line.size()));
    }
    lines.emplace_back(line);
  }
  return lines;
}

void Text_Draw(int x, int y, std::string_view text, Align align) {
  Drawing& now = Drawing_Now();
  if (!now.page || text.empty()) return;
  const int width = Text_PixelWidth(text);
  if (align == Align::Right) x -= width;
  if (align == Align::Center) x -= width / 2;
  Add(DrawnText{{x, y, x + width, y + Font().metrics.lineHeight()}, std::string(text), now.font, now.textColor, align});
}

void Text_DrawInBox(const Rect& box, std::string_view text, Align align, bool whole) {
  if (!Drawing_Now().page) return;
  const int x = align == Align::Right ? box.right : align == Align::Center ? box.left + box.width() / 2 : box.left;
  const TextMetrics metrics = Text_GetMetrics();
  int y = box.top;
  for (const std::string& line : Text_WrapToWidth(box.width(), text)) {
    if (!whole && y > box.top && y + metrics.ascent > box.bottom) break;
    Text_Draw(x, y, line, align);
    y += metrics.ascent + metrics.descent;
  }
}

void Pen_SetColor(Color color) { Drawing_Now().penColor = color; }
void Pen_SetWidth(int width) { Drawing_Now().penWidth = std::max(1, width); }
void Pen_Move(int x, int y) { Drawing_Now().pen = {x, y}; }

void Pen_Line(int x, int y) {
  Drawing& now = Drawing_Now();
  Add(DrawnLine{std::exchange(now.pen, {x, y}), {x, y}, now.penWidth, now.penColor});
}

void Rect_Frame(const Rect& rect) { Add(DrawnArea{rect, Drawing_Now().penColor, Drawing_Now().penWidth}); }
void Rect_Fill(const Rect& rect, Color color) { Add(DrawnArea{rect, color, 0}); }
void Draw_Image(const Rect& rect, std::string_view name) { Add(DrawnImage{rect, std::string(name)}); }

void Draw_Clipped(const Rect& rect, const std::function<void()>& draw) {
  Add(DrawnClip{rect});
  draw();
  Add(DrawnClip{rect, true});
}

void Draw_CheckMark(int x, int y) {
  Drawing& now = Drawing_Now();
  const auto at = [&](double across, double down) {
    return Point{x + static_cast<int>(across * now.dpi), y + static_cast<int>(down * now.dpi)};
  };
  const auto line = [&](Point from, Point to) { Add(DrawnLine{from, to, now.penWidth, now.textColor}); };
  line(at(0.025, 0.075), at(0.04, 0.1125));
  line(at(0.04, 0.1125), at(0.1, 0.0125));
  if (now.face == Underline) line(at(0.02, 0.1375), at(0.1, 0.1375));
}

std::vector<std::string> Page_Rows(const Page& page) {
  std::vector<const DrawnText*> texts;
  for (const auto& item : page.items)
    if (const auto* text = std::get_if<DrawnText>(&item)) texts.push_back(text);
  std::ranges::stable_sort(texts, {}, [](const DrawnText* t) { return t->place.top; });
  std::vector<std::string> rows;
  for (auto line = texts.begin(); line != texts.end();) {
    const int middle = ((*line)->place.top + (*line)->place.bottom) / 2;
    const auto next = std::find_if(line, texts.end(), [&](const DrawnText* t) { return t->place.top > middle; });
    std::stable_sort(line, next, [](const DrawnText* a, const DrawnText* b) { return a->place.left < b->place.left; });
    std::string row = (*line)->text;
    while (++line != next) row += " | " + (*line)->text;
    rows.push_back(std::move(row));
  }
  for (const auto& item : page.items)
    if (const auto* shown = std::get_if<DrawnPage>(&item))
      std::ranges::move(Page_Rows(*shown->page), std::back_inserter(rows));
  return rows;
}
