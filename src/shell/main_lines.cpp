// What the main window shows beside its buttons: the district, the day, the program.
#include "shell/main_lines.h"
#include "platform/draw.h"
#include "session/session.h"

namespace {
constexpr int margin = 20;

int line(int y, std::string_view text, int tenthsOfPoint, Face face = Plain, Color color = PenBlack) {
  Text_SetFontSet("Arial", tenthsOfPoint);
  Text_SetFace(face);
  Text_SetColor(color);
  Text_Draw(margin, y, text);
  return y + Text_GetMetrics().lineHeight() + 4;
}
}  // namespace

void DrawMainLines(const Rect& area, std::string_view day, bool start) {
  int y = margin;
  y = line(y, DistrictNameText, 160, Bold);
  y = line(y, Login_IsDistrictLevel() ? DistrictCityLine : BuildingNameText, 120);
  y = line(y + 8, Fmt("District %s", DistrictNumberText.c_str()), 90);
  y = line(y, Fmt("School year %d-%d", CurrentSchoolYear, CurrentSchoolYear + 1), 90);
  y = line(y, TodayDateText(), 90);
  if (!day.empty()) y = line(y, day, 90);
  if (start) y = line(y + 16, "Please use the 'Design Forms' menu.", 100, Bold);

  const int below = area.bottom - 70;
  y = line(std::max(y + 16, below), "QEL School Administration", 80, Plain, PenGray);
  y = line(y, Fmt("Version %d.%d", CurrentSchoolYear % 100, (CurrentSchoolYear + 1) % 100), 80, Plain, PenGray);
}
