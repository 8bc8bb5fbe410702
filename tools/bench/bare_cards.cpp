#include "bare_cards.h"

#include <QPainter>
#include <QPdfWriter>

#include "bench.h"
#include "sql/names.h"

void bareCards(const Document& cards, const char* family, const std::filesystem::path& file) {
  bareTables({&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther,
              &names::AttLastLocation, &names::ScheduleGrades, &names::ScheduleGradesOther, &names::Courses,
              &names::CourseSections, &names::AttCodes});
  bareLoop("SELECT StuRefNum,DayNumber,AttendanceValue FROM " + SqlName(names::Attendance) +
           " WHERE AttendanceValue<>0");
  barePdf(cards, family, file);
}

void barePdf(const Document& cards, const char* family, const std::filesystem::path& file) {
  QPdfWriter pdf(QString::fromStdString(file.string()));
  pdf.setResolution(600);
  QPainter painter(&pdf);
  QFont font(family);
  font.setPixelSize(75);
  painter.setFont(font);
  for (const Page& page : cards.pages) {
    if (&page != cards.pages.data()) pdf.newPage();
    for (const auto& item : page.items) {
      if (const auto* text = std::get_if<DrawnText>(&item))
        painter.drawText(text->place.left, text->place.bottom, QString::fromLatin1(text->text.c_str()));
      if (const auto* area = std::get_if<DrawnArea>(&item))
        painter.drawRect(area->rect.left, area->rect.top, area->rect.width(), area->rect.height());
    }
  }
}
