#include "platform/log_font_text.h"

#include <cstdlib>

std::string LogFontToText(const LogFont& f) {
  return Fmt("%d,%d,%d,%d,%d,%d,%d,%d,%d,%d,%d,%d,%d,", f.height, f.width, f.escapement, f.orientation, f.weight,
             f.italic, f.underline, f.strikeOut, f.charSet, f.outPrecision, f.clipPrecision, f.quality,
             f.pitchAndFamily) +
         f.faceName.str();
}

LogFont TextToLogFont(std::string_view text) {
  LogFont f;
  const auto next = [&] {
    const std::size_t comma = std::min(text.find(','), text.size());
    const long number = std::strtol(std::string(text.substr(0, comma)).c_str(), nullptr, 10);
    text.remove_prefix(std::min(comma + 1, text.size()));
    return static_cast<int>(std::clamp<long>(number, INT16_MIN, INT16_MAX));
  };
  for (std::int32_t* n : {&f.height, &f.width, &f.escapement, &f.orientation, &f.weight}) *n = next();
  for (std::uint8_t* n : {&f.italic, &f.underline, &f.strikeOut, &f.charSet, &f.outPrecision, &f.clipPrecision,
                          &f.quality, &f.pitchAndFamily})
    *n = static_cast<std::uint8_t>(next());
  f.faceName = text;
  return f;
}
