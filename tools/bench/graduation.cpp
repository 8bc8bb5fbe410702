// The high school's reports on the high standards, from the dialog's OK to the preview.
#include "bench.h"
#include "high_school.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "sql/names.h"
#include "state/minnesota/graduation/overview/overview_report.h"
#include "state/minnesota/graduation/progress/progress_report.h"
#include "state/minnesota/graduation/summaries/summary_reports.h"
#include "user.h"

namespace {
using namespace graduation;
constexpr GradeRange highSchool{9, 12};

void progress() {
  const BenchUser clerk(closePreview);
  RunHighStandardsProgressReport(StudentsWhere([](Student student) { return highSchool.holds(student); }), HighLevel,
                                 Repeated::Hidden);
}

template <auto Report>
void summary() {
  const BenchUser clerk(closePreview);
  Report(highSchool, HighLevel);
}

void overview() {
  const BenchUser clerk(closePreview);
  RunRequiredStandardsOverview({CurrentSchoolYear + 1, false});
}

void readResults() {
  bareLoop("SELECT StuRefNum,GradStandardYear FROM " + SqlName(names::Students));
  bareTables({&names::Standards_High});
}

void readAndPreview() {
  readResults();
  previewOneWord();
}

void readWithSchedules() {
  bareLoop("SELECT StuRefNum,Courses,Sections FROM " + SqlName(names::ScheduleGrades) + " JOIN " +
           SqlName(names::Students) + " USING (StuRefNum) WHERE Grade=12");
  readAndPreview();
}

void readAndDrawPages() {  // about as many pages and texts as the report has
  constexpr int pagesOfAStudent = 2, lines = 40, textsInALine = 3;
  readResults();
  const BenchUser clerk(closePreview);
  PrintJob_Preview([] {
    for (auto page = pagesOfAStudent * StudentsWhere([](Student student) { return highSchool.holds(student); }).size();
         page > 0; --page) {
      for (int line = 0; line < lines; ++line, PrintJob.lineY += PrintJob.lineHeight)
        for (int n = 0; n < textsInALine; ++n)
          ReportText_At(30 * n * PrintJob.charWidth, Align::Left, "Academic Writing");
      ReportLine_Next();
    }
  });
}

void addCases(std::vector<BenchCase>& cases) {
  if (StateSelector != Minnesota) return;
  const auto before = [] {
    SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
    RefreshMemoryList();
  };
  const auto plain = inHighSchool<readAndPreview>;
  cases.push_back({"graduation: Progress Report", inHighSchool<progress>, inHighSchool<readAndDrawPages>, before});
  cases.push_back({"graduation: Summary", inHighSchool<summary<RunHighStandardsSummaryReport>>, plain, before});
  cases.push_back(
      {"graduation: Totals By Student", inHighSchool<summary<RunHighStandardsTotalsByStudent>>, plain, before});
  cases.push_back(
      {"graduation: Distribution", inHighSchool<summary<RunHighStandardsResultsDistribution>>, plain, before});
  cases.push_back({"graduation: Overview", inHighSchool<overview>, inHighSchool<readWithSchedules>, before});
}
}  // namespace

const BenchCases announced{addCases};
