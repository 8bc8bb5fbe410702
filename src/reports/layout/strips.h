#pragma once
// Window: the printed lines of a report, each with its texts in their positions but not yet on a page.
#include <span>
#include <string>
#include <vector>

#include "reports/table_report.h"

namespace reports {

struct Extent {  // across the page
  int left = 0, right = 0;
  int width() const { return right - left; }
};
Extent textExtent();  // between the margins

struct Strip {
  struct Text {
    int x;
    Align align;
    Face face;
    std::string text;
  };
  struct Stroke {
    Extent extent;
    int y;  // below the strip's top
    Color color;
  };
  int height = PrintJob.lineHeight;
  int typeSize = 0;  // tenths of a point; 0: the body's
  std::vector<Text> texts = {};
  std::vector<Stroke> strokes = {};
};
using Strips = std::vector<Strip>;

int heightOf(std::span<const Strip>);
void addGap(Strips&, double lines);
void addLine(Strips&, const ReportLine&, Extent ofRule = textExtent());
void drawStrip(const Strip&);  // at PrintJob.lineY, which moves on

// Measuring and drawing use plain body type, except during the life of one of these.
class TypeScope {
 public:
  explicit TypeScope(Face, int typeSize = 0);
  ~TypeScope();
  TypeScope(const TypeScope&) = delete;
  TypeScope& operator=(const TypeScope&) = delete;

 private:
  Face face_;
  int typeSize_;
};

}  // namespace reports
