#pragma once
// Drawing makes records; lists, user items and report pages replay them. Only draw procedures and page procedures can
// draw: elsewhere, widths can be measured, but drawing does nothing.
// A draw procedure starts with plain, black, 8-point Arial; nothing has to be saved or restored.
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/basics.h"
#include "platform/text.h"

using FontId = std::uint16_t;
enum Face : std::uint8_t { Plain = 0, Bold = 1, Italic = 2, Underline = 4 };  // one at a time: any sum counts as plain
constexpr Color PenBlack = 0, PenGray = 0x5A5A5A, PenLightGray = 0xAAAAAA;

struct DrawnText {  // one line
  Rect place;       // as wide as the text
  std::string text;
  FontId font = 0;
  Color color = 0;
  Align align = Align::Left;  // the side of `place` that stays when the text is replaced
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
struct DrawnClip {
  Rect rect;
  bool end = false;  // ends the clip that began last
};
struct DrawnPage {  // another page, scaled down: for the print preview
  Point at;
  double scale = 1;
  const struct Page* page = nullptr;
};

struct Page {
  std::vector<std::variant<DrawnText, DrawnLine, DrawnArea, DrawnImage, DrawnClip, DrawnPage>> items;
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
void Text_Draw(int x, int y, std::string_view, Align = Align::Left);  // y: the text's top
// Word-wrapped. Lines below the box are left out, unless `whole`.
void Text_DrawInBox(const Rect&, std::string_view, Align = Align::Left, bool whole = false);
int Text_PixelWidth(std::string_view);
std::string Text_TruncateToWidth(int width, std::string_view, bool middle = false);  // "..." for what is left out
std::vector<std::string> Text_WrapToWidth(int width, std::string_view);              // as Text_DrawInBox breaks it
struct TextMetrics {
  int ascent = 0, descent = 0, leading = 0, widest = 0, average = 0;  // average: over the characters of English text
  int lineHeight() const { return ascent + descent + leading; }
};
TextMetrics Text_GetMetrics();
bool Text_FontExists(std::string_view family);

void Pen_SetColor(Color);
void Pen_SetWidth(int);  // starts at 0.015 inch
void Pen_Move(int x, int y);
void Pen_Line(int x, int y);
void Rect_Frame(const Rect&);
void Rect_Fill(const Rect&, Color);
// Draws one of the program's pictures by name, or a file by path: in proportion, as large as fits, at the top left.
void Draw_Image(const Rect&, std::string_view name);
Point Image_Size(std::string_view name);  // in pixels; 0, 0: there is no such picture, or it can't be read
void Draw_CheckMark(int x, int y);
void Draw_Clipped(const Rect&, const std::function<void()>& draw);  // cut off at its edges; within one page
bool Font_Choose(LogFont&, int& points);                            // the system's font dialog
