#pragma once
// Drawing makes records; lists, user items and report pages replay them. Draw procedures and page
// procedures alone may draw: elsewhere widths can be measured and drawing does nothing.
// A draw procedure starts plain, black, in Arial 8 point; nothing has to be saved or restored.
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/basics.h"
#include "platform/text.h"

using FontId = std::uint16_t;
enum Face : std::uint8_t { Plain = 0, Bold = 1, Italic = 2, Underline = 4 };
constexpr Face operator|(Face a, Face b) { return static_cast<Face>(static_cast<int>(a) | static_cast<int>(b)); }

struct DrawnText {
  Rect place;
  std::string text;
  FontId font = 0;
  Color color = 0;
  Align align = Align::Left;
  bool wrap = false;
};
struct DrawnLine {
  Point from, to;
  int width = 1;
  Color color = 0;
};
struct DrawnArea {
  Rect rect;
  Color color = 0;
  int frame = 0;  // width of its lines; 0: filled
};
struct DrawnImage {
  Rect rect;
  std::string name;
};

struct Page {
  std::vector<std::variant<DrawnText, DrawnLine, DrawnArea, DrawnImage>> items;
  bool newJob = false;  // begins a spool document of its own
};
std::vector<std::string> Page_Rows(const Page&);  // the texts of each line, left to right, joined with " | "

// The 13 numbers and the face name of a font as stored forms keep them, unchanged.
struct LogFont {
  std::int32_t height = 0, width = 0, escapement = 0, orientation = 0, weight = 0;
  std::uint8_t italic = 0, underline = 0, strikeOut = 0, charSet = 0, outPrecision = 0, clipPrecision = 0, quality = 0,
               pitchAndFamily = 0;
  FixedText<31> faceName;
  bool operator==(const LogFont&) const = default;
};

void Text_SetFontSet(std::string_view family, int tenthsOfPoint);
void Text_SetLogFont(const LogFont&, int tenthsOfPoint);
void Text_SetFace(Face);
void Text_SetColor(Color);
void Text_Draw(int x, int y, std::string_view, Align = Align::Left);             // y: the text's top
void Text_DrawInBox(const Rect&, std::string_view, Align = Align::Left);         // word-wrapped
int Text_PixelWidth(std::string_view);
std::string Text_TruncateToWidth(int width, std::string_view, bool middle = false);
struct TextMetrics {
  int ascent = 0, descent = 0, leading = 0, widest = 0;
  int lineHeight() const { return ascent + descent + leading; }
};
TextMetrics Text_GetMetrics();
bool Text_FontExists(std::string_view family);

void Pen_SetColor(Color);
void Pen_SetWidth(int);
void Pen_Move(int x, int y);
void Pen_Line(int x, int y);
void Rect_Frame(const Rect&);
void Rect_Fill(const Rect&, Color);
void Draw_Image(const Rect&, std::string_view name);  // a picture of the program, or a file's path
void Draw_CheckMark(int x, int y);
bool Font_Choose(LogFont&, int& points);              // the system's font dialog
