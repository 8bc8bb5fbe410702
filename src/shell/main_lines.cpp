// What the main window shows next to its buttons: the district, the day, the program.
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

std::string known;  // the database and the date for which the calendar has been read
std::optional<SchoolCalendar> calendar;

bool hasToday() { return calendar && calendar->date(calendar->today()); }

std::string schoolDay() {
  if (!calendar) return "";
  const int day = calendar->today();
  return hasToday() ? Fmt("School day %d, %s", day, calendar->text(day, 20).c_str())
                    : "The school calendar has not been entered yet.";
}
}  // namespace

void FollowSchoolCalendar() {
  const std::string now = SqlDefaultConnection.login.dataSourceName.str() + TodayDateText();
  if (!SqlDefaultConnection || known == now) return;
  SqlErrorList ignored;
  calendar = SchoolCalendar::load(ignored);
  if (hasToday()) known = now;
  Main_Redraw();
}

void RefreshSchoolDayLine() { known.clear(); }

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
  if (OpenModule == Module::Start && AdministrationModules) {
    y = line(y + 16, "Choose a module on the left.", 100, Bold);
    y = line(y, "For forms and report cards: Please use the 'Design Forms' menu.", 90);
  } else if (OpenModule == Module::Start) {
    y = line(y + 16, "Please use the 'Design Forms' menu.", 100, Bold);
  }

  const int below = area.bottom - 70;
  y = line(std::max(y + 16, below), "QEL School Administration", 80, Plain, PenGray);
  y = line(y, ProgramVersionText(), 80, Plain, PenGray);
}
