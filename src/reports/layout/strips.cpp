#include "reports/layout/strips.h"

#include <algorithm>

namespace reports {
namespace {
constexpr int StrokeWidth = 4;  // half a point

void addRule(Strips& strips, ReportRule kind, Extent extent) {
  const int middle = PrintJob.lineHeight / 4;
  Strip strip{.height = 2 * middle};
  strip.strokes.push_back({extent, middle, kind == ReportRule::Light ? PenLightGray : PenBlack});
  if (kind == ReportRule::Double) strip.strokes.push_back({extent, middle + 3 * StrokeWidth, PenBlack});
  strips.push_back(std::move(strip));
}

// How much of a text of this width is to the left of the point at which it is aligned.
int leftPart(Align align, int width) { return align == Align::Left ? 0 : align == Align::Right ? width : width / 2; }

int anchorOf(const ReportText& text) {
  const Extent page = textExtent();
  return page.left + (text.at ? text.at * PrintJob.charWidth : leftPart(text.align, page.width()));
}
}  // namespace

TypeScope::TypeScope(Face face, int typeSize) : face_(face), typeSize_(typeSize) {
  if (typeSize_) ReportText_SetSize(typeSize_);
  if (face_ != Plain) Text_SetFace(face_);
}

TypeScope::~TypeScope() {
  if (face_ != Plain) Text_SetFace(Plain);
  if (typeSize_) ReportText_SetSize(0);
}

Extent textExtent() { return {PrintJob.textLeft, PrintJob.pageWidth - PrintJob.charWidth}; }

int heightOf(std::span<const Strip> strips) {
  int height = 0;
  for (const Strip& strip : strips) height += strip.height;
  return height;
}

void addGap(Strips& strips, double lines) {
  strips.push_back({.height = static_cast<int>(lines * PrintJob.lineHeight)});
}

void addLine(Strips& strips, const ReportLine& line, Extent ofRule) {
  if (line.rule) return addRule(strips, *line.rule, ofRule);
  const Extent page = textExtent();
  int free = page.right;  // where the last strip has room for more text: nowhere, until this line has begun one
  for (const ReportText& text : line.texts) {
    const TypeScope type(text.face);
    const std::string shown = text.chars ? Text_TruncateToWidth(text.chars * PrintJob.charWidth, text.text) : text.text;
    const int anchor = anchorOf(text);
    const bool indented = text.align == Align::Left && anchor < page.right - page.width() / 4;
    for (std::string& piece : Text_WrapToWidth(indented ? page.right - anchor : page.width(), shown)) {
      const int width = Text_PixelWidth(piece);
      if (free + width >= page.right) {
        strips.emplace_back();
        free = page.left;
      }
      const int left = std::max(free, std::min(anchor - leftPart(text.align, width), page.right - width));
      strips.back().texts.push_back({left + leftPart(text.align, width), text.align, text.face, std::move(piece)});
      free = left + width + PrintJob.charWidth;
      if (strips.back().texts.back().text != shown) free = page.right;  // a text of several lines has them to itself
    }
  }
}

void drawStrip(const Strip& strip) {
  const TypeScope size(Plain, strip.typeSize);
  for (const Strip::Text& text : strip.texts) {
    if (text.text == " ") continue;  // it only makes a blank line
    const TypeScope type(text.face);
    ReportText_At(text.x, text.align, text.text);
  }
  for (const Strip::Stroke& stroke : strip.strokes) {
    const int y = PrintJob.lineY + stroke.y;
    Rect_Fill({stroke.extent.left, y, stroke.extent.right, y + StrokeWidth}, stroke.color);
  }
  PrintJob.lineY += strip.height;
}

}  // namespace reports
