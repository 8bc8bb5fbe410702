// What the main window shows beside its buttons: the district, the day, the program.
#include "shell/main_lines.h"

#include <algorithm>
#include <string>

#include "platform/draw.h"
#include "platform/main_window.h"
#include "session/school_calendar.h"
#include "session/session.h"
#include "shell/shell.h"
#include "sql/connection.h"

namespace {
constexpr int margin = 20;

int drawLine(int width, int y, std::string_view text, int tenthsOfPoint, Face face = Plain, Color color = PenBlack) {
  Text_SetFontSet("Arial", tenthsOfPoint);
  Text_SetFace(face);
  Text_SetColor(color);
  for (const std::string& part : Text_WrapToWidth(width - 2 * margin, text)) {
    Text_Draw(margin, y, part);
    y += Text_GetMetrics().lineHeight();
  }
  return y + 4;
}

std::string known;  // the database and the date for which the school day has been read

// Read once a day: the window is painted often, and the calendar lies in the database.
std::string schoolDay() {
  static std::string day;
  const std::string now = SqlDefaultConnection.login.dataSourceName.str() + TodayDateText();
  if (!SqlDefaultConnection || known == now || CommandRunningFlag || SessionOpeningFlag) return day;
  SqlErrorList ignored;
  const auto calendar = SchoolCalendar::load(ignored);
  if (calendar && !calendar->date(calendar->today())) return day = "The school calendar has not been entered yet.";
  day = calendar ? Fmt("School day %d, %s", calendar->today(), calendar->text(calendar->today(), 20).c_str()) : "";
  known = now;
  return day;
}
}  // namespace

void RefreshSchoolDayLine() {
  known.clear();
  Main_Redraw();
}

std::string ProgramVersionText() {
  return Fmt("Version %d.%d", CurrentSchoolYear % 100, (CurrentSchoolYear + 1) % 100);
}

void DrawMainLines(const Rect& area) {
  const std::string day = schoolDay();
  const auto line = [&](auto&&... what) { return drawLine(area.width(), what...); };
  int y = margin;
  y = line(y, DistrictNameText, 160, Bold);
  y = line(y, Login_IsDistrictLevel() ? DistrictCityLine : BuildingNameText, 120);
  y = line(y + 8, Fmt("District %s", DistrictNumberText.c_str()), 90);
  y = line(y, Fmt("School year %d-%d", CurrentSchoolYear, CurrentSchoolYear + 1), 90);
  y = line(y, TodayDateText(), 90);
  if (!day.empty()) y = line(y, day, 90);
  if (OpenModule == Module::Start) y = line(y + 16, "Please use the 'Design Forms' menu.", 100, Bold);

  const int below = area.bottom - 70;
  y = line(std::max(y + 16, below), "QEL School Administration", 80, Plain, PenGray);
  y = line(y, ProgramVersionText(), 80, Plain, PenGray);
}
