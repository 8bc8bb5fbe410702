#include "state/minnesota/graduation/student_page.h"

#include "session/session.h"
#include "students/student_values.h"

namespace graduation::page {
namespace {
constexpr double marginInches = 0.6;
int across(double inches) { return PrintJob.pageRect.left + static_cast<int>(inches * PrintJob.pixelsPerInchX); }
}  // namespace

int X(double characters) { return across(marginInches) + static_cast<int>(characters * PrintJob.charWidth); }
int Right() { return PrintJob.pageRect.right - static_cast<int>(marginInches * PrintJob.pixelsPerInchX); }
void Step(double steps) { PrintJob.lineY += static_cast<int>(steps * PrintJob.pixelsPerInchY / 5); }
int LinesAboveBottom(int lines) { return PrintJob.pageHeight - lines * PrintJob.lineHeight; }

void Write(int x, std::string_view text, Face face, Align align) {
  if (text.find_first_not_of(' ') == text.npos) return;
  if (face != Plain) Text_SetFace(face);
  ReportText_At(x, align, text);
  if (face != Plain) Text_SetFace(Plain);
}

void WriteUpTo(int x, int end, std::string_view text) {
  if (!text.empty()) Write(x, Text_TruncateToWidth(end - x, text));
}

void DoubleRule() {
  for (const int tenths : {4, 6}) {
    const int y = PrintJob.lineY + PrintJob.lineHeight * tenths / 10;
    Pen_Move(X(0), y);
    Pen_Line(Right(), y);
  }
}

void StudentBlock(Student student, std::string_view year, Face labels, Face values) {
  const auto pair = [=](double inches, const char* label, std::string_view value) {
    Write(across(inches), label, labels, Align::Right);
    Write(across(inches) + 3 * PrintJob.charWidth / 2, value, values);
  };
  constexpr double first = 2.2, second = 6.95;
  pair(first, "Student Name:", FormatStudentName_Full(student));
  pair(second, "Graduation Standard Year:", year);
  Step();
  pair(first, "State Reporting Number:", student.MarssAlternateID);
  pair(second, "Reporting District & Type:", DistrictAndType());
  Step();
}

std::string DistrictAndType() { return StateDistrictNumberText + "-" + DistrictTypeText; }
}  // namespace graduation::page
