#include "lists/output/score_tally.h"

#include "platform/print.h"

namespace {
using Tally = testscores::GenderTally;

struct Group {
  const char* title;
  double counts, percent;  // inches
  double titleAt;          // characters to the right of `counts`
};
constexpr Group groups[] = {{"Females ", 1.5, 2.5, 5.5}, {"Males ", 3.75, 4.75, 6}, {"Combined", 6, 7, 5}};
constexpr double gradeAt = 0.25;

int at(double inches, double characters = 0) {
  return static_cast<int>(inches * PrintJob.pixelsPerInchX + characters * PrintJob.charWidth);
}

void rule(int left, int right, double below, Color color) {
  const int y = PrintJob.lineY + static_cast<int>(below * PrintJob.lineHeight);
  Pen_SetColor(color);
  Pen_Move(left, y);
  Pen_Line(right, y);
}
void ruleAcross(double inset, double rightInset, double below, Color color) {
  rule(PrintJob.leftMargin + at(0, inset), PrintJob.pageWidth - at(0, rightInset), below, color);
}

void drawHeadings() {
  for (const Group& group : groups) {
    ReportText_At(at(group.counts, group.titleAt), Align::Left, group.title);
    rule(at(group.counts, -1), at(group.percent, 4), 1, PenGray);
  }
  ReportLine_Down(1.2);
  ReportText_At(at(gradeAt), Align::Left, "Grade");
  for (const Group& group : groups) {
    ReportText_At(at(group.counts), Align::Left, "#  /  Total");
    ReportText_At(at(group.percent, 1), Align::Left, "%");
  }
  ruleAcross(3, 5, 1.2, PenGray);
  ReportLine_Down(1);
}

void drawCounts(const Tally::Row& row) {
  const Tally::Counts combined{row.females.met + row.males.met, row.females.evaluated + row.males.evaluated};
  const Tally::Counts counts[] = {row.females, row.males, combined};
  for (std::size_t n = 0; n < std::size(groups); ++n) {
    const auto [met, evaluated] = counts[n];
    ReportText_At(at(groups[n].counts, 3), Align::Right, Fmt("%d  /", met));
    ReportText_At(at(groups[n].counts, 8), Align::Right, std::to_string(evaluated));
    ReportText_At(at(groups[n].percent, 3.5), Align::Right, Fmt("%.02f", evaluated ? met * 100. / evaluated : 0));
  }
}
}  // namespace

void DrawGenderTally(const Tally& tally) {
  ruleAcross(2, 3, 1.2, PenBlack);
  ReportLine_Down(1.5);
  drawHeadings();
  for (int grade = 0; const Tally::Row& row : tally.grades) {
    ReportPage_Need(2);
    ReportLine_Down(1);
    ReportText_At(at(gradeAt, 3), Align::Right, std::to_string(grade++));
    drawCounts(row);
    ReportLine_Down(1);
  }
  ReportPage_Need(3);
  ruleAcross(3, 5, 0.7, PenBlack);
  ReportLine_Down(1.5);
  ReportText_At(at(gradeAt), Align::Left, "Total");
  drawCounts(tally.total);
  ruleAcross(2, 3, 1.2, PenBlack);
  ReportLine_Down(2);
}
