#pragma once
#include "platform/drawing.h"
#include "platform/qt/ui.h"

struct MeasuredFont : FontMeasures {
  FontLook look;
  QFont font;
  QRawFont raw;
  std::array<quint32, 256> glyphs{};  // of each character; 0: the font lacks it
};
const MeasuredFont& Font_Of(FontId);
