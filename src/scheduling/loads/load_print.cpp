#include "scheduling/loads/load_print.h"

#include <algorithm>
#include <bit>

#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "scheduling/loads/load_print_options.h"
#include "scheduling/loads/sex_count.h"
#include "scheduling/schedule_slots.h"
#include "session/admin_info.h"
#include "session/rights.h"
#include "staff/teachers_rooms.h"

namespace scheduling {
namespace {
// The sections of one course and term that have students.
struct Block {
  int course;
  TermType term;
  std::optional<SexCount> unscheduled = {};  // only in the first block of a course
  std::array<std::vector<SexCount>, PeriodLimit> periods{};
  SexCount total{};

  std::size_t rows() const { return std::ranges::max(periods, {}, &std::vector<SexCount>::size).size(); }
  std::optional<SexCount> at(std::size_t row, int period) const {
    return row < periods[period].size() ? std::optional(periods[period][row]) : std::nullopt;
  }
};

// A grade's day. A seat's weight is the twelfths of the year that its section covers, times the days on which it meets.
struct GradeLoad {
  int grade = 0;
  int fullSeat = 1;  // the weight of a seat on every day of the reported term
  std::array<SexCount, PeriodLimit> weights{};

  int students(int period) const { return weights[period].male / fullSeat + weights[period].female / fullSeat; }
};

struct Loads {
  std::vector<Block> blocks;
  std::vector<GradeLoad> grades;
};

int twelfthsOf(TermType term) { return std::popcount(TermMask(term)); }

using SectionCounts = std::array<SexCount, 1 + SectionsOfACourse>;  // 0: students without a usable section

void addBlocks(std::vector<Block>& blocks, int course, const SectionCounts& counts) {
  std::optional<SexCount> unscheduled = counts[0];
  for (TermType term = Term::Year; term <= Term::YrTri; ++term) {
    Block block{course, term};
    for (int section = 1; section <= SectionsOfACourse; ++section) {
      if (counts[section].both() == 0 || GetSectionTermCode(course, section) != term) continue;
      const int period = *GetSectionPeriod(course, section);
      if (period > LastPeriodNumber) continue;
      block.periods[period].push_back(counts[section]);
      block.total.male += counts[section].male;
      block.total.female += counts[section].female;
    }
    if (block.total.both() == 0) continue;
    block.unscheduled = std::exchange(unscheduled, std::nullopt);
    blocks.push_back(std::move(block));
  }
}

Loads loadsOf(const StudentRun& run, const LoadPrintOptions& options) {
  Loads loads;
  for (int grade = 0; grade <= LastGrade; ++grade)
    loads.grades.push_back({grade, std::max(1, twelfthsOf(options.term) * CycleDayCount)});
  const Seats seats(members(run, options.fromGrade, options.toGrade));
  for (const int course : coursesInOrder(options.sort)) {
    SectionCounts counts{};
    for (const auto& [student, slot] : seats.of(course)) {
      const auto term = GetSectionTerm(course, slot->section), period = GetSectionPeriod(course, slot->section);
      if (!term || !period) {
        counts[0].add(*student.summary);
      } else if (inTermReport(options.term, *term)) {
        counts[slot->section].add(*student.summary);
        const int weight = twelfthsOf(*term) * std::popcount(GetSectionDaysMet(course, slot->section));
        loads.grades[student.summary->Grade].weights[*period].add(*student.summary, weight);
      }
    }
    addBlocks(loads.blocks, course, counts);
  }
  std::erase_if(loads.grades, [](const GradeLoad& load) {
    for (int period = 0; period <= LastPeriodNumber; ++period)
      if (load.students(period) > 0) return false;
    return true;
  });
  return loads;
}

std::string countTitle(const LoadPrintOptions& options) {
  return Fmt(options.SplitMaleFemale ? "Student count (M/F) in each class period %s."
                                     : "Student count in each class period %s.",
             TermNames[options.term]);
}
std::string chartTitle(const LoadPrintOptions& options) {
  return Fmt("Student weighted load in each class period for %s.", TermNames[options.term]);
}

using Cells = std::vector<std::string>;

void fileCounts(FileWriter& writer, const std::vector<Block>& blocks, const LoadPrintOptions& options) {
  const bool split = options.SplitMaleFemale;
  writer.add({countTitle(options), "", "Grade levels", num(options.fromGrade), "through", num(options.toGrade) + "."});
  Cells cells = split ? Cells{"Number", "Name", "Unsched Male", "Unsched Female"} : Cells{"Number", "Name", "Unsched"};
  for (int period = 0; period <= LastPeriodNumber; ++period) {
    cells.push_back(Fmt(split ? "P%d Male" : "Period %d", period));
    if (split) cells.push_back(Fmt("P%d Female", period));
  }
  cells.insert(cells.end(), {"Male", "Female", "Total", "Term"});
  writer.add(cells);

  const auto add = [&](std::optional<SexCount> count) {
    cells.push_back(count ? num(split ? count->male : count->both()) : "");
    if (split) cells.push_back(count ? num(count->female) : "");
  };
  for (const Block& block : blocks)
    for (std::size_t row = 0; row < block.rows(); ++row) {
      cells = {num(block.course), allCourses[block.course].CourseName.str()};
      add(row == 0 ? block.unscheduled : std::nullopt);
      for (int period = 0; period <= LastPeriodNumber; ++period) add(block.at(row, period));
      const SexCount& total = block.total;
      cells.insert(cells.end(), {num(total.male), num(total.female), num(total.both()), TermNames[block.term]});
      writer.add(cells);
    }
}

void ExportLoadPrint(const Loads& loads, const LoadPrintOptions& options) {
  const auto file = AskOutputFile("Load_Print_Export", "Save Text file as:");
  if (!file) return;
  FileWriter writer(Join::Tab, "\r");
  fileCounts(writer, loads.blocks, options);
  writer.add(Cells{""});
  writer.add(Cells{chartTitle(options)});
  const auto addLine = [&](std::string label, const auto& cellOf) {
    Cells cells{std::move(label)};
    for (int period = 0; period <= LastPeriodNumber; ++period) cells.push_back(cellOf(period));
    cells.emplace_back();  // these lines end with a tab
    writer.add(cells);
  };
  addLine("", [](int period) { return Fmt("Period %d", period); });
  for (const GradeLoad& load : loads.grades)
    addLine(Fmt("Grade %d", load.grade),
            [&](int period) { return load.weights[period].both() ? num(load.students(period)) : ""; });
  writer.save(*file, ErrorCreatingTextFile);
}

Report countTable(const std::vector<Block>& blocks, const ReportDescription& description,
                  const LoadPrintOptions& options) {
  std::vector<TableText::Column> columns{{"", 3, Align::Right}, {"", 15, Align::Left}, {"unsched", 6, Align::Right}};
  for (int period = 0; period <= LastPeriodNumber; ++period) columns.push_back({num(period), 4, Align::Right});
  columns.insert(columns.end(), {{"M/F", 7, Align::Right}, {"Total", 4, Align::Right}, {"", 5, Align::Left}});
  Report report(description, std::move(columns));

  const auto bySex = [](const SexCount& count) { return Fmt("%d/%d", count.male, count.female); };
  const auto cell = [&](std::optional<SexCount> count) -> ReportCell {
    if (!count || count->both() == 0) return {"."};
    return {options.SplitMaleFemale ? bySex(*count) : num(count->both())};
  };
  const auto addRow = [&](const Block& block, std::size_t row) {
    std::vector<ReportCell> cells(3);
    if (row == 0) cells = {{num(block.course)}, {allCourses[block.course].CourseName.str()}, cell(block.unscheduled)};
    for (int period = 0; period <= LastPeriodNumber; ++period) cells.push_back(cell(block.at(row, period)));
    cells.push_back({row == 0 ? bySex(block.total) : ""});
    cells.push_back({row == 0 ? num(block.total.both()) : ""});
    cells.push_back({TermNames[block.term]});
    report.addCells(std::move(cells));
  };
  for (const Block& block : blocks)
    report.together([&] {
      for (std::size_t row = 0; row < block.rows(); ++row) addRow(block, row);
    });
  return report;
}

int chartColumnEnd(int period) { return PrintJob.textLeft + (30 + 5 * period) * PrintJob.charWidth; }

// The bars rise into the four lines above the figures.
void drawGradeLoad(const GradeLoad& load) {
  const int line = PrintJob.lineHeight;
  const auto shown = std::span(load.weights).first(LastPeriodNumber + 1);
  const double heaviest = std::ranges::max(shown, {}, &SexCount::both).both();
  PrintJob.lineY += 4 * line;
  ReportText_At(PrintJob.textLeft + 5 * PrintJob.charWidth, Align::Left, Fmt("Grade %d", load.grade));
  for (int period = 0; period <= LastPeriodNumber; ++period) {
    const int end = chartColumnEnd(period), weight = load.weights[period].both();
    ReportText_At(end, Align::Right, weight ? num(load.students(period)) : ".");
    const int bottom = PrintJob.lineY - line * 3 / 10;
    const int top = bottom + line - static_cast<int>(3.9 * line * weight / heaviest);
    if (top < bottom) Rect_Fill({end - 2 * PrintJob.charWidth, top, end, bottom}, PenBlack);
  }
  PrintJob.lineY += line;
}

void drawChart(const std::vector<GradeLoad>& grades, const Report& pageTitles, const LoadPrintOptions& options) {
  constexpr int HeadLines = 3, GradeLines = 6;
  for (const GradeLoad& load : grades) {
    const bool first = &load == &grades.front();
    const bool full =
        PrintJob.pageHeight - PrintJob.lineY < (GradeLines + (first ? HeadLines : 0)) * PrintJob.lineHeight;
    if (full) {
      ReportLine_Next();
      pageTitles.draw();
    }
    if (first || full) {
      PrintJob.lineY += PrintJob.lineHeight;
      ReportText_At(PrintJob.textLeft, Align::Left, chartTitle(options));
      PrintJob.lineY += PrintJob.lineHeight;
      for (int period = 0; period <= LastPeriodNumber; ++period)
        ReportText_At(chartColumnEnd(period), Align::Right, num(period));
      PrintJob.lineY += PrintJob.lineHeight;
    }
    drawGradeLoad(load);
  }
}

void LoadPrintReport(const LoadPrintOptions& options) {
  const auto run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  const Loads loads = loadsOf(*run, options);
  ReportDescription description{
      .name = "Load Print",
      .titles = {countTitle(options), Fmt("Grade levels %d through %d.", options.fromGrade, options.toGrade)}};
  const Report pageTitles(description);
  description.none = "No student in these grades has a class in this term.";
  const Report table = countTable(loads.blocks, description, options);
  const auto draw = [&] {
    table.draw();
    drawChart(loads.grades, pageTitles, options);
  };
  if (PrintJob_Preview(draw, {.textFile = true, .title = description.name}) == Printed::TextFile)
    ExportLoadPrint(loads, options);
}
}  // namespace
}  // namespace scheduling

void LoadPrintCommand() {
  const auto options = MayRead(Right::Schedules) ? LoadPrintOptionsDialog() : std::nullopt;
  if (options && LoadForCourseReport()) scheduling::LoadPrintReport(*options);
}
