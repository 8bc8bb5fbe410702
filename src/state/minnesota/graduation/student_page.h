#pragma once
// Window: what the printed pages about one student share: measurements, and the block that names the student.
#include "platform/print.h"
#include "state/minnesota/graduation/reported_students.h"

namespace graduation::page {
// Horizontal positions count from the left edge of the text, in character widths.
int X(double characters);
int Right();                  // the right edge of the text
void Step(double steps = 1);  // down by a fifth of an inch
int LinesAboveBottom(int lines);

void Write(int x, std::string_view, Face = Plain, Align = Align::Left);
void WriteUpTo(int x, int end, std::string_view);  // cut off to end there
void DoubleRule();                                 // within the current line

// Name, graduation standard year, MARSS number and district, in two lines.
void StudentBlock(Student, std::string_view year, Face labels, Face values);
std::string DistrictAndType();
}  // namespace graduation::page
