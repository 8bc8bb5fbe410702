#pragma once
// The current drawing. Shared by the files that record, lay out and measure; modules use draw.h.
#include <array>
#include <compare>
#include <optional>
#include <string>
#include <utility>

#include "platform/draw.h"

struct FontLook {
  std::string family;
  int pixels = 0, weight = 400;
  bool italic = false, underline = false, strikeOut = false;
  auto operator<=>(const FontLook&) const = default;
};
struct FontMeasures {
  std::array<std::int32_t, 256> advances{};  // of each character, in 1/64 units: the same on every device
  TextMetrics metrics;
};
FontId Font_Find(const FontLook&);
const FontMeasures& Font_Measures(FontId);

struct Drawing {
  explicit Drawing(int dotsPerInch = 96, Page* on = nullptr);

  int dpi;
  Page* page;  // none: widths can be measured, drawing does nothing
  FontLook set;
  bool faces = true;  // false: the font was made from a LogFont, which has one face
  Face face = Plain;
  std::array<std::optional<FontId>, Underline + 1> fonts;  // of `set`, by face, filled in when first used
  FontId font;
  Color textColor = 0, penColor = 0;
  int penWidth;
  Point pen;
};
Drawing& Drawing_Now();

int Print_Shift();  // what Print_SetShift was given

// Starts a new drawing, and returns to the previous one at the end of the scope.
class DrawingScope {
 public:
  explicit DrawingScope(Drawing next) : before_(std::exchange(Drawing_Now(), std::move(next))) {}
  ~DrawingScope() { Drawing_Now() = std::move(before_); }
  DrawingScope(const DrawingScope&) = delete;
  DrawingScope& operator=(const DrawingScope&) = delete;

 private:
  Drawing before_;
};
