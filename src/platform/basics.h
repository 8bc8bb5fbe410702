#pragma once
// Points, rectangles, colors and item numbers, for headers that need no dialogs.
#include <cstdint>

struct Point {
  int x = 0, y = 0;
  bool operator==(const Point&) const = default;
};

struct Rect {  // right and bottom are just outside
  int left = 0, top = 0, right = 0, bottom = 0;
  int width() const { return right - left; }
  int height() const { return bottom - top; }
  bool contains(Point p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }
  bool operator==(const Rect&) const = default;
};

struct ListCell {
  int row = 0, col = 0;
  bool operator==(const ListCell&) const = default;
};

enum class Align : std::uint8_t { Left, Right, Center };

using Color = std::uint32_t;  // 0xRRGGBB

using ItemId = int;  // a dialog's item: the number at the end of its name in the form
enum : ItemId { OK = 1, Cancel = 2 };
