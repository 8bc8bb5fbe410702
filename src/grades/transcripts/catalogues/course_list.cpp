#include "grades/transcripts/catalogues/course_list.h"

#include <algorithm>

#include "grades/transcripts/catalogues/catalogue_year.h"
#include "grades/transcripts/transcript_courses.h"
#include "grades/transcripts/transcript_rows.h"
#include "reports/table_report.h"
#include "session/preferences.h"
#include "session/rights.h"

namespace transcripts {
namespace {
constexpr std::size_t Columns = 3;

// Each number has a course, but only those in use have a name.
std::vector<int> listedNumbers(const TranscriptTables& tables, int year) {
  std::vector<int> numbers = TranscriptCourseNumbers(year);
  std::erase_if(numbers, [&](int number) { return Str_Trim(courseName(tables, year, number)).empty(); });
  if (sortsCoursesByName()) sortByName(numbers, tables, year);
  return numbers;
}

void drawEntry(std::size_t column, std::string_view number, std::string_view name, std::string_view credit) {
  const int unit = PrintJob.charWidth, origin = 4 * unit + static_cast<int>(column * PrintJob.pageWidth / Columns);
  ReportText_At(origin, Align::Right, number);
  ReportText_At(origin + 2 * unit, Align::Left, name);
  ReportText_At(origin + 25 * unit, Align::Right, credit);
}

// Fills the first column of a page, then the second, then the third.
void drawPages(const TranscriptTables& tables, int year, std::span<const int> numbers) {
  ReportPage_SetTitles("Transcript Courses",
                       {"Transcript Courses for " + TranscriptYearLongText(year) + " - Number and Name"});
  if (numbers.empty())
    return ReportText_At(PrintJob.textLeft, Align::Left, "No transcript courses exist for this year.");
  do {
    for (std::size_t column = 0; column < Columns; ++column) drawEntry(column, "#", "Name", "Credit");
    const int top = PrintJob.lineY + PrintJob.lineHeight;
    const auto rows = static_cast<std::size_t>(std::max((PrintJob.pageHeight - top) / PrintJob.lineHeight - 2, 1));
    const std::size_t count = std::min(numbers.size(), Columns * rows);
    for (std::size_t n = 0; n < count; ++n) {
      const TranscriptCourse* course = tables.course(year, numbers[n]);
      PrintJob.lineY = top + static_cast<int>(n % rows) * PrintJob.lineHeight;
      drawEntry(n / rows, std::to_string(numbers[n]), courseName(tables, year, numbers[n]),
                course && course->Divisor ? CreditText(courseCredit(*course)) : "---");
    }
    numbers = numbers.subspan(count);
    ReportLine_Next();
  } while (!numbers.empty());
}
}  // namespace

std::optional<TranscriptTables> loadCatalogue(int year) {
  std::optional<TranscriptTables> tables = TranscriptTables::load();
  if (!tables || tables->hasYear(year) || year != OpenTranscriptYear()) return tables;
  TellToBringUpToDate("Courses");
  return {};
}

std::string courseName(const TranscriptTables& tables, int year, int number) {
  const TranscriptCourse* course = tables.course(year, number);
  return course ? course->CourseName.str() : "";
}

bool sortsCoursesByName() { return Preferences.CourseSort == 1; }

void sortByName(std::vector<int>& numbers, const TranscriptTables& tables, int year) {
  std::ranges::sort(numbers, {}, [&](int number) {
    const std::string name = courseName(tables, year, number);
    return std::tuple(Str_Trim(name).empty(), Str_UpperCopy(name), number);
  });
}
}  // namespace transcripts

void PrintTranscriptCoursesCommand() {
  using namespace transcripts;
  const std::optional<int> year = MayRead(Right::Grades) ? SelectSchoolYearDialog() : std::nullopt;
  const auto tables = year ? loadCatalogue(*year) : std::nullopt;
  if (!tables) return;
  const std::vector<int> numbers = listedNumbers(*tables, *year);
  PrintJob_Preview([&] { drawPages(*tables, *year, numbers); });
}
