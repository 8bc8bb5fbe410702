// The sample's designed report card, from the form's name to a PDF.
#include <QPainter>
#include <QPdfWriter>
#include <cstdlib>
#include <filesystem>

#include "bench.h"
#include "forms/report_cards/report_card_run.h"
#include "forms/storage/form_templates.h"
#include "platform/print.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/names.h"

namespace {
std::filesystem::path file() { return std::filesystem::temp_directory_path() / "qel-bench-card-forms.pdf"; }

Document layOutCards() {
  ReportCardOptions options;
  options.gradingPeriod = 2;
  options.students = {.by = PickBy::Chosen, .chosen = SelectStudents({.by = PickBy::All})};
  options.students.chosen.resize(std::min<std::size_t>(options.students.chosen.size(), 1000));
  Form form(ReportCardForms);
  form.name = Fmt("Report Card %d", LoggedInBuilding());
  if (!LoadReportCardTables() || !ReadTemplate(form)) std::exit(1);
  const auto run = ReportCardFormRun::load(form, options);
  if (!run) std::exit(1);
  return PrintJob_LayOut([&] { run->draw(form, FormsOnPage::One); });
}

Document laidOut;  // what the bare writer draws

void prepare() {
  if (MemoryList.size() < 2) RefreshMemoryList();
  if (laidOut.pages.empty()) laidOut = layOutCards();
}

void readAndWriteBarely() {
  for (const TableName* table :
       {&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther, &names::StudentLunch,
        &names::ScheduleGrades, &names::ScheduleGradesOther, &names::Courses, &names::CourseSections, &names::AttCodes})
    bareLoop("SELECT * FROM " + SqlName(*table));
  bareLoop("SELECT StuRefNum,DayNumber,AttendanceValue FROM " + SqlName(names::Attendance) +
           " WHERE AttendanceValue<>0");
  QPdfWriter pdf(QString::fromStdString(file().string()));
  pdf.setResolution(600);
  QPainter painter(&pdf);
  QFont font("Liberation Sans");
  font.setPixelSize(75);
  painter.setFont(font);
  for (const Page& page : laidOut.pages) {
    if (&page != laidOut.pages.data()) pdf.newPage();
    for (const auto& item : page.items) {
      if (const auto* text = std::get_if<DrawnText>(&item))
        painter.drawText(text->place.left, text->place.bottom, QString::fromLatin1(text->text.c_str()));
      if (const auto* area = std::get_if<DrawnArea>(&item))
        painter.drawRect(area->rect.left, area->rect.top, area->rect.width(), area->rect.height());
    }
  }
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"forms: report cards of 1,000 students to a PDF", [] { Document_WritePdf(layOutCards(), file()); },
                   readAndWriteBarely, prepare});
}
}  // namespace

const BenchCases announced{addCases};
