// Fonts are measured once, without hinting and kerning: then a text has the same width on every device,
// and a page looks the same on the screen, on paper and in a file.
#include "platform/qt/fonts.h"

#include <deque>
#include <map>

namespace {

// Substitutes for the faces that forms and stored settings name. They have the same widths.
[[maybe_unused]] const bool substituted = [] {
  constexpr std::pair<const char*, const char*> faces[] = {
      {"Arial", "Liberation Sans"},         {"Arial Narrow", "Liberation Sans Narrow"},
      {"Courier", "Liberation Mono"},       {"Courier New", "Liberation Mono"},
      {"Helvetica", "Liberation Sans"},     {"Microsoft Sans Serif", "Liberation Sans"},
      {"MS Sans Serif", "Liberation Sans"}, {"MS Serif", "Liberation Serif"},
      {"MS Shell Dlg", "Liberation Sans"},  {"System", "Liberation Sans"},
      {"Times", "Liberation Serif"},        {"Times New Roman", "Liberation Serif"}};
  for (const auto& [asked, installed] : faces) QFont::insertSubstitution(asked, installed);
  return true;
}();

// How often each letter occurs in a thousand characters of English, spaces included. Column widths in characters are
// based on this average.
constexpr std::array<int, 26> letters = {64, 14, 27, 35, 100, 20, 14, 42, 63, 3,  6, 35, 20,
                                         56, 56, 17, 4,  49,  56, 71, 31, 10, 18, 3, 18, 2};
constexpr int blanks = 166;

std::deque<MeasuredFont>& Fonts() {
  static std::deque<MeasuredFont> fonts;
  return fonts;
}

MeasuredFont Measure(const FontLook& look) {
  App();
  MeasuredFont f;
  f.look = look;
  f.font = QFont(QStringList{Q(look.family), "Arial"});  // Qt's own choice for a missing face is much wider
  f.font.setPixelSize(look.pixels);
  f.font.setWeight(static_cast<QFont::Weight>(look.weight));
  f.font.setItalic(look.italic);
  f.font.setHintingPreference(QFont::PreferNoHinting);
  f.font.setKerning(false);
  f.raw = QRawFont::fromFont(f.font);
  const QFontMetricsF metrics(f.font);
  for (int c = 0; c < 256; ++c) {
    const QString text = Q(std::string(1, static_cast<char>(c)));
    const QChar shown = c < ' ' || text.isEmpty() || text[0].category() == QChar::Other_Control ? QChar(' ') : text[0];
    int count = 1;
    f.raw.glyphIndexesForChars(&shown, 1, &f.glyphs[c], &count);
    f.advances[c] = static_cast<int>(std::lround(metrics.horizontalAdvance(shown) * 64));
  }
  int average = blanks * f.advances[' '];
  for (std::size_t i = 0; i < letters.size(); ++i) average += letters[i] * f.advances['a' + i];
  f.metrics = {.ascent = static_cast<int>(std::ceil(metrics.ascent())),
               .descent = static_cast<int>(std::ceil(metrics.descent())),
               .leading = static_cast<int>(std::lround(metrics.leading())),
               .widest = (std::ranges::max(f.advances) + 63) / 64,
               .average = (average + 32000) / 64000};
  return f;
}

}  // namespace

FontId Font_Find(const FontLook& look) {
  static std::map<FontLook, FontId> known;
  const auto [place, isNew] = known.try_emplace(look, static_cast<FontId>(known.size()));
  if (isNew) Fonts().push_back(Measure(look));
  return place->second;
}

const FontMeasures& Font_Measures(FontId id) { return Fonts()[id]; }
const MeasuredFont& Font_Of(FontId id) { return Fonts()[id]; }

bool Text_FontExists(std::string_view family) {
  App();
  const QStringList faces = QFont::substitutes(Q(family)) << Q(family);
  return std::ranges::any_of(faces, [](const QString& face) { return QFontDatabase::hasFamily(face); });
}
