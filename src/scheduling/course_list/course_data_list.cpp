#include "scheduling/course_list/course_data_list.h"

#include <algorithm>

#include "scheduling/course_list/directory_files.h"
#include "scheduling/course_list/expanded_list.h"
#include "scheduling/grading_schemes.h"
#include "scheduling/report_options.h"
#include "scheduling/section_tally.h"
#include "session/admin_info.h"
#include "session/rights.h"
#include "staff/teachers_rooms.h"

namespace scheduling {
namespace {
using namespace values;
using Course = NewCoursesStruct;
using Row = const DirectoryRow&;
using Columns = std::vector<ListColumn<DirectoryRow>>;

enum class ListLayout { NumberAndName = 1, Expanded, SchedulingInfo, SchedulingConstraints, GradingInfo };
constexpr const char* layoutTitles[] = {
    "Course Data List - Course Number and Name", "Course Data List - Course Number and Name - Expanded",
    "Course Data List - Course Scheduling Info", "Course Data List - Course Scheduling Constraints",
    "Course Data List - Course Grading Info"};

struct CourseDataListOptions {
  ListLayout Layout = ListLayout::NumberAndName;
  CourseSort SortBy = CourseSort::Number;
  bool OnlyWithStudents = true;
  bool operator==(const CourseDataListOptions&) const = default;
};

bool CourseDataListDialog(CourseDataListOptions& options) {
  using Options = CourseDataListOptions;
  const DlgScope dialog(119);
  return Dlg_AskOptions<Options>(dialog,
                                 {Field_Radio(2401, 5, &Options::Layout), Field_Radio(2406, 2, &Options::SortBy),
                                  Field_Check(1001, &Options::OnlyWithStudents)},
                                 options);
}

// Four columns, filled one after the other.
void drawNumbersAndNames(const std::vector<DirectoryRow>& courses, const ReportDescription& description) {
  constexpr int ColumnCount = 4, NumberEnd = 3, NameStart = 5;
  const int chars = PrintJob.pageWidth / PrintJob.charWidth / ColumnCount;
  ReportLine headings{""};
  for (int column = 0; column < ColumnCount; ++column)
    headings.texts.insert(headings.texts.end(), {{"#", column * chars + NumberEnd, Align::Right, Bold},
                                                 {"Name", column * chars + NameStart, Align::Left, Bold}});
  ReportPage_SetTitles(description.name, {description.titles.front(), " ", headings, ReportRule::Black});
  if (courses.empty()) ReportText_At(PrintJob.textLeft, Align::Left, description.none);

  const int top = PrintJob.lineY, rows = std::max(1, (PrintJob.pageHeight - top) / PrintJob.lineHeight);
  for (int place = 0; place < std::ssize(courses); ++place) {
    const int column = place / rows % ColumnCount;
    if (place && place % (rows * ColumnCount) == 0) ReportLine_Next();
    PrintJob.lineY = top + place % rows * PrintJob.lineHeight;
    const int left = PrintJob.textLeft + column * chars * PrintJob.charWidth;
    ReportText_At(left + NumberEnd * PrintJob.charWidth, Align::Right, number(courses[place]));
    ReportText_At(left + NameStart * PrintJob.charWidth, Align::Left, courses[place].name);
  }
}

std::string FormatSectionTermForList(Row row) {
  const TermType family = row.record().CourseTermType, code = GetSectionTermCode(row.course, row.section);
  const bool isShort = code == Term::None || code > Term::YrTri || IsWholeYear(family);
  return isShort ? TermShortText(family, code) : TermNames[code];
}

std::string daysOf(Row row) { return cycleDaysText(row.sectionRecord().DaysMet, '.'); }
std::string blockOf(Row row) { return row.record().BlockLength ? Fmt("BL: %d", row.record().BlockLength + 1) : ""; }
std::string capacityOf(Row row) {
  return row.sectionRecord().Capacity ? std::to_string(row.sectionRecord().Capacity) : "";
}

std::string possibleTerms(Row row) {
  std::string terms;
  for (const TermType type : GetSectionEligibleTermTypes(row.course, row.section))
    if (type != Term::None) Str_AppendTo(terms, " ", TermShortNames[type]);
  return terms;
}

std::string possiblePeriods(Row row) {
  std::string periods;
  const int eligible = GetSectionEligiblePeriods(row.course, row.section);
  for (int period = 0; period <= LastPeriodNumber; ++period) periods += eligible >> period & 1 ? '0' + period : '.';
  return periods;
}

Columns schedulingColumns(const std::optional<SectionTally>& tally) {
  const auto enrollment = [&tally](Row row) {
    if (!tally) return std::string("n/a");
    return Fmt("%d/%d", SectionTally_Get(row.course, row.section, *tally),
               SectionTally_CountForTerm(row.course, row.section, *tally));
  };
  return {{"#", 3, Align::Right, number},
          {"", 15, Align::Left, name},
          {"Term", 7, Align::Left, FormatSectionTermForList},
          {"Per", 3, Align::Left, ofSection(FormatSectionPeriod)},
          {"Enroll", 7, Align::Right, enrollment},
          {"Days", 8, Align::Left, daysOf},
          {"Teacher", 18, Align::Left, ofSection(assignedTeacherName)},
          {"Room", 14, Align::Left, ofSection(assignedRoomName)},
          {"Block", 5, Align::Left, blockOf},
          {"Cap", 3, Align::Right, capacityOf}};
}

Columns constraintColumns() {
  return {{"#", 3, Align::Right, number},
          {"", 15, Align::Left, name},
          {"Term", 6, Align::Left, FormatSectionTermForList},
          {"Per", 3, Align::Left, ofSection(FormatSectionPeriod)},
          {"Possible\nTerms", 12, Align::Left, possibleTerms},
          {"Possible\nPeriods", 10, Align::Left, possiblePeriods},
          {"Days", 8, Align::Left, daysOf},
          {"Teacher", 14, Align::Left, ofSection(assignedTeacherName)},
          {"Room", 12, Align::Left, ofSection(assignedRoomName)},
          {"Cap", 3, Align::Right, capacityOf}};
}

Report sectionList(const std::vector<DirectoryRow>& courses, Columns columns, ReportDescription description) {
  TableReport<DirectoryRow> report(std::move(columns), std::move(description));
  for (const DirectoryRow& course : courses) {
    const std::vector<DirectoryRow> sections = sectionsOf(course);
    if (sections.empty()) report.addCells({{number(course)}, {course.name}});
    report.add(sections);
  }
  return report;
}

std::string scaleOf(Row row) {
  if (row.record().GradingScale == GradingScale::Raised) return "+";
  return row.record().GradingScale == GradingScale::Lowered ? "-" : "";
}
std::string creditFrom(Row row) {
  return row.record().GradCreditVal ? std::to_string(CreditStartGrade(row.record())) : "";
}
std::string gpaFrom(Row row) {
  if (row.record().GpaVal == 0) return "";
  return row.record().GpaVal == 1 ? "Y" : std::to_string(GpaStartGrade(row.record()));
}

// Every grade that a course can require has a column of its own.
constexpr int GradeColumnCount = 14;
std::vector<ReportCell> requiredGradeCells(const Course& course) {
  if (!IsValidGradingScheme(course)) return {{GradingSchemeNotSet, Plain, GradeColumnCount}};
  constexpr const char* kinds[] = {"Hx", "Qr", "Tr", "Sm", "Yr", "Ex"};
  std::vector<ReportCell> cells(GradeColumnCount);
  for (const RequiredGrade& grade : RequiredGrades(course))
    cells.at(grade.column) = {kinds[grade.kind], grade.carriesCredit ? Bold : Plain};
  return cells;
}

Report gradingList(const std::vector<DirectoryRow>& courses, ReportDescription description) {
  const Columns columns{{"#", 3, Align::Right, number},
                        {"", 17, Align::Left, name},
                        {"Weight", 6, Align::Right, weight},
                        {"Scale", 5, Align::Right, scaleOf},
                        {"Gr Cr", 4, Align::Right, creditFrom},
                        {"GPA", 4, Align::Right, gpaFrom},
                        {"Hnr Rl", 5, Align::Center, flag(&Course::IsHonorRoll, "")},
                        {"Rpt Cd", 5, Align::Center, flag(&Course::IsReportCard, "")}};
  std::vector<TableText::Column> headings = Headings_Of(columns);
  headings.insert(headings.end(), GradeColumnCount, {"", 2, Align::Left, "Required Grades"});
  description.titles.push_back({"(Qr=Qtr, Sm=Sem, Tr=Tri, Hx=Hex, Ex=Exam, Yr=Year)", 0, Align::Right});
  Report report(std::move(description), std::move(headings));
  for (const DirectoryRow& course : courses) {
    std::vector<ReportCell> cells;
    for (const auto& column : columns) cells.push_back({column.text(course)});
    std::ranges::move(requiredGradeCells(course.record()), std::back_inserter(cells));
    report.addCells(std::move(cells));
  }
  return report;
}

void CourseDataList(const CourseDataListOptions& options) {
  const bool byName = options.SortBy == CourseSort::Name;
  const bool counts = options.OnlyWithStudents || options.Layout == ListLayout::SchedulingInfo;
  const std::optional<SectionTally> tally = counts ? BuildSectionTally() : std::nullopt;
  const auto passes = [&](Row row) {
    return !options.OnlyWithStudents || !tally || SectionTally_CourseHasStudents(row.course, *tally);
  };
  const auto all = directoryOf(byName ? CourseOrder::StoredName : CourseOrder::Number, &Course::StoredName);
  std::vector<DirectoryRow> chosen;
  std::ranges::copy_if(all, std::back_inserter(chosen), passes);
  const std::vector<DirectoryRow> offered = offeredCourses(chosen);

  const ReportDescription description{
      .name = "Course Data List",
      .titles = {layoutTitles[static_cast<int>(options.Layout) - 1]},
      .none = options.OnlyWithStudents ? "No course has students enrolled." : "No course is offered.",
      .textFile = [&] { ExportCourseDirectory(chosen); }};
  switch (options.Layout) {
    case ListLayout::NumberAndName: {
      // Courses without a name appear only by number, with OnlyWithStudents.
      const auto isUnused = [&](Row row) {
        return Str_Trim(row.name).empty() && (byName || !options.OnlyWithStudents);
      };
      std::vector<DirectoryRow> listed = chosen;
      std::erase_if(listed, isUnused);
      const auto draw = [&] { drawNumbersAndNames(listed, description); };
      if (PrintJob_Preview(draw, {.textFile = true}) == Printed::TextFile) description.textFile();
      break;
    }
    case ListLayout::Expanded: expandedCourseList(offered, description).preview(); break;
    case ListLayout::SchedulingInfo: sectionList(offered, schedulingColumns(tally), description).preview(); break;
    case ListLayout::SchedulingConstraints: sectionList(offered, constraintColumns(), description).preview(); break;
    case ListLayout::GradingInfo: gradingList(offered, description).preview(); break;
  }
}
}  // namespace
}  // namespace scheduling

void CourseDataListCommand() {
  using namespace scheduling;
  static bool onlyWithStudents = true;  // as it was chosen last
  CourseDataListOptions options{.SortBy = lastCourseSort, .OnlyWithStudents = onlyWithStudents};
  if (!MayRead(Right::Schedules) || !CourseDataListDialog(options) || !LoadForCourseReport()) return;
  lastCourseSort = options.SortBy;
  onlyWithStudents = options.OnlyWithStudents;
  CourseDataList(options);
}
