#include "state/minnesota/graduation/progress/high_standards_pages.h"

#include "platform/print_stop.h"
#include "platform/progress.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/session.h"
#include "state/minnesota/graduation/progress/legend.h"
#include "state/minnesota/graduation/student_page.h"
#include "students/student_values.h"

namespace graduation {
namespace {
using namespace page;
constexpr const char* transcriptTitle = "Minnesota Graduation Standards Transcript";
constexpr double areaAt = -0.5, numberAt = 2.5, titleAt = 9.5, commentAt = 69, teacherAt = 85, coursesAt = 41;
constexpr int footLines = 4, legendLines = 15;  // counted from the bottom of the page
constexpr std::size_t coursesInALine = 4;

struct Heading {
  double at;
  const char* text;
};
void drawHeadings(std::initializer_list<Heading> first, std::initializer_list<Heading> second) {
  for (const auto line : {first, second}) {
    for (const auto& [at, text] : line) Write(X(at), text, Bold);
    Step();
  }
  DoubleRule();
  Step();
}

// Returns what fits before the status column, and the rest for the next line.
std::pair<std::string, std::string> breakTitle(const std::string& title) {
  constexpr double titleEnd = 32;
  const std::vector<std::string> lines = Text_WrapToWidth(X(titleEnd) - X(titleAt), title);
  if (lines.size() < 2) return {title, ""};
  return {lines.front(), Str_Trim(title.substr(lines.front().size()))};
}

void drawLegend() {
  constexpr int smallerType = 80;
  const std::string results[] = {
      "0=Incomplete    1=Emerging    2=Novice    3=Proficient    4=Exemplary    EQD=Equivalent District",
      "EQR=Equivalent Rigorous Course    EQU=Equivalent with Comments    EQP=Equivalent Post-Secondary Enrollment "
      "Option",
      "IND=Individual    LEP=Limited English Proficient    EXT=Exempt    ATT=Attempted    HHW=Hold Harmless Waiver",
      "COM=Complete*    INC=Incomplete*    WAV=Waiver*",
      legend::PassedPackage,
      std::string("         ") + legend::PackageNote,
      legend::AsteriskNote};
  ReportText_SetSize(smallerType);
  Write(X(0), "Standard Status:      R=Required       E=Elective       Y=Met Technology Requirement");
  Step();
  Write(X(0), "Result:");
  for (const std::string& line : results) {
    Write(X(7), line);
    Step();
  }
  ReportText_SetSize(0);
}

// One student's pages, beginning at the top of a new page.
class StudentPages {
 public:
  enum class Numbers { None, Printed };
  StudentPages(Student student, std::string year, const char* title, Numbers numbers)
      : student_(student), year_(std::move(year)), title_(title), numbers_(numbers) {
    drawHead();
  }

  void results(HighSpan rows, const std::string& level) {
    beginSection([level] {
      Write(X(0), "HIGH STANDARDS", Bold);
      Write(PrintJob.pageWidth * 7 / 10, level, Bold);
      ReportLine_Down(1.5);
      drawHeadings({{numberAt, "Content Standards"}, {29, "Standard"}, {39, "Met Tech"}, {58, "Date"}},
                   {{numberAt, "Number/Name"},
                    {30, "Status"},
                    {39, "Req'ment"},
                    {50, "Result"},
                    {58, "Completed"},
                    {commentAt, "Comment / Course / Teacher"}});
    });
    for (const StandardsHighRow& row : rows) {
      const auto [title, restOfTitle] = breakTitle(LookupContentStandardTitle(row.HighStandardNum));
      const bool twoLines = !row.CourseName.empty() || !row.Teacher.empty() || !restOfTitle.empty();
      makeRoom(twoLines ? 2 : 1, row.HighStandardNum);
      Write(X(numberAt), row.HighStandardNum);
      Write(X(titleAt), title);
      Write(X(33), std::string(1, FlagOrBlank(row.Status)));
      Write(X(41), std::string(1, FlagOrBlank(row.TechRequirement)));
      Write(X(51), HighResultText(row.Result));
      Write(X(58), Date_ToText(row.TestDate, true));
      WriteUpTo(X(commentAt), PrintJob.pageWidth, row.Comment);
      Step();
      if (!twoLines) continue;
      Write(X(titleAt), restOfTitle);
      WriteUpTo(X(commentAt), X(teacherAt - 0.5), row.CourseName);
      WriteUpTo(X(teacherAt), PrintJob.pageWidth, row.Teacher);
      Step();
    }
  }

  void narrative(std::string_view text) {
    const int left = X(12.5);
    const std::vector<std::string> lines = Text_WrapToWidth(Right() - left, text);
    Step();
    need(std::min(2, static_cast<int>(lines.size())));
    Write(X(areaAt), "Narrative:", Bold);
    for (const std::string& line : lines) {
      need(1);
      Write(left, line);
      ReportLine_Down();
    }
    Step();
  }

  void needed(const std::vector<NeededStandards>& lines, const ProgressRun& run) {
    if (lines.empty()) return;
    Step();
    headings_ = {};
    need(8);
    beginSection([] {
      Write(X(0), "NEEDED STANDARDS", Bold);
      ReportLine_Down(1.5);
      drawHeadings({{numberAt, "Content Standards"}},
                   {{numberAt, "Number/Name"}, {coursesAt, "Courses offering the standard"}});
    });
    for (const NeededStandards& line : lines) {
      makeRoom(2, line.standards.front());
      Write(X(1.5), line.heading, Italic);
      Step();
      for (const StandardNumber& standard : line.standards) drawNeeded(standard, run.coursesOffering(standard));
    }
  }

  void end() {
    headings_ = {};
    if (PrintJob.lineY > LinesAboveBottom(legendLines)) nextPage();
    drawFoot(legendLines);
  }

 private:
  void drawHead() const {
    ReportLine_Down(2);
    Write(X(0), title_, Bold);
    Write(Right(), DistrictNameText, Bold, Align::Right);
    ReportLine_Down();
    Write(X(0), today_);
    Write(Right(), BuildingNameText, Plain, Align::Right);
    ReportLine_Down(3);
    StudentBlock(student_, year_, Plain, Bold);
    Step(1.5);
  }

  void drawFoot(int lines) const {
    PrintJob.lineY = LinesAboveBottom(lines);
    DoubleRule();
    Step();
    if (lines == legendLines) drawLegend();
    Write(X(0), FormatStudentName_Full(student_));
    if (numbers_ == Numbers::Printed)
      Write(Right(), Fmt("Page %d of %s", PrintJob.page, PageCount), Plain, Align::Right);
  }

  void nextPage() {
    drawFoot(footLines);
    ReportLine_Next();
    drawHead();
    if (headings_) headings_();
  }

  void need(int steps) {
    if (PrintJob.lineY + steps * PrintJob.pixelsPerInchY / 5 > LinesAboveBottom(footLines)) nextPage();
  }

  void beginSection(std::function<void()> headings) {
    headings_ = std::move(headings);
    headings_();
    area_.reset();
  }

  // Makes room for `steps`. Above the first standard of a learning area, writes the area's name.
  void makeRoom(int steps, const StandardNumber& standard) {
    const std::optional<int> before = std::exchange(area_, LearningAreaOf(standard));
    if (before == area_) return need(steps);
    if (before) Step(0.5);
    need(steps + 1);
    Write(X(areaAt), LearningAreaName(*area_), Bold);
    Step();
  }

  void drawNeeded(const StandardNumber& standard, const std::vector<std::string>& courses) {
    makeRoom(1, standard);
    Write(X(numberAt), standard);
    WriteUpTo(X(titleAt), X(coursesAt - 1), LookupContentStandardTitle(standard));
    std::string line;
    for (std::size_t inLine = 0; const std::string& course : courses) {
      if (inLine == coursesInALine || Text_PixelWidth(line + ",  " + course) > PrintJob.pageWidth - X(coursesAt)) {
        Write(X(coursesAt), line);
        line.clear();
        inLine = 0;
        Step();
        need(1);
      }
      Str_AppendTo(line, ",  ", course);
      ++inLine;
    }
    Write(X(coursesAt), line);
    Step();
  }

  Student student_;
  const std::string year_, today_ = TodayDateText();
  const char* title_;
  Numbers numbers_;
  std::function<void()> headings_;  // repeated on the section's further pages
  std::optional<int> area_;
};
}  // namespace

void PrintHighStandardsTranscript(Student student, int year, HighSpan sorted, std::string_view narrative) {
  if (!MayRead(Right::StateReporting)) return;
  const HighRows best = WithoutRepeatedStandards(sorted);
  const auto draw = [&] {
    StudentPages pages(student, std::to_string(year), transcriptTitle, StudentPages::Numbers::Printed);
    pages.results(Preferences.HighStandardsIncludeRepeated ? sorted : best, "");
    pages.narrative(narrative);
    pages.end();
  };
  PrintJob_Preview(draw, {.title = transcriptTitle});
}

void DrawProgressReport(const ProgressRun& run, Repeated repeated) {
  Progress bar("Preparing the progress reports...", static_cast<int>(run.students().size()), true);
  for (int done = 0; const StudentSummaryRecord* student : run.students()) {
    if (!bar.Set(done)) return PrintJob_Stop();
    if (done++ > 0) ReportLine_Next();
    const StudentProgress progress = run.of(*student, repeated);
    StudentPages pages(*student, progress.year ? std::to_string(progress.year) : "", ProgressReportTitle,
                       StudentPages::Numbers::None);
    pages.results(progress.results, "Level: " + LevelName(run.level()));
    pages.needed(progress.needed, run);
    pages.end();
  }
}
}  // namespace graduation
