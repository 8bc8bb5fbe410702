#include "scheduling/study/study_reports.h"

#include <algorithm>

#include "platform/ask_options.h"
#include "platform/print_question.h"
#include "reports/table_report.h"
#include "scheduling/report_options.h"
#include "scheduling/study_halls.h"
#include "session/admin_info.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
constexpr int FirstStudyGrade = 4, PagesWithoutQuestion = 25;

struct StudyOptions : GradeRange {
  int termNumber = 1;
  int fromPeriod = 1, toPeriod = LastPeriodNumber;
  void putInOrder() {
    GradeRange::putInOrder();
    if (fromPeriod > toPeriod) std::swap(fromPeriod, toPeriod);
  }

  TermType term() const { return TermOfFamily(studyTermFamily(), termNumber - 1); }
  std::string termText() const { return Fmt("%s %d", GetTermFamilyName(term()), termNumber); }
  bool operator==(const StudyOptions&) const = default;
};

bool askFor(int form, std::vector<Field<StudyOptions>> fields, StudyOptions& options) {
  constexpr ItemId termGroup = 2501, firstTerm = 2401, fourthTerm = 2404;
  const DlgScope dialog(form);
  if (studyTermFamily() == Term::Tri1) {
    DlgItem_SetText(termGroup, "&Trimester");
    DlgItem_Hide(fourthTerm);
  }
  fields.push_back(Field_Radio(firstTerm, 4, &StudyOptions::termNumber));
  return Dlg_AskOptions(dialog, std::move(fields), options);
}

Occupancy occupancyOf(const RunStudent& student) {
  Occupancy occupancy;
  for (const ScheduleSlot& slot : student.grades->slots) occupancy.add(slot.course, slot.section);
  return occupancy;
}

struct FreeStudents {  // one block of the analysis
  std::string title;
  std::array<std::array<int, 12>, PeriodLimit> counts{};  // by period and day

  void add(const Occupancy& occupancy, TermType term) {
    for (int period = 1; period <= LastPeriodNumber; ++period)
      for (int day = 0, free = occupancy.freeDays(period, term); day < CycleDayCount; ++day)
        counts[period][day] += free >> day & 1;
  }
};

Report sideBySide(std::span<const FreeStudents> blocks, const ReportDescription& description) {
  std::vector<TableText::Column> columns;
  for (const FreeStudents& block : blocks) {
    columns.push_back({"Per", 6, Align::Right});
    const int width = std::max(9 / CycleDayCount, 3);  // the title needs room in a short cycle too
    for (int day = 0; day < CycleDayCount; ++day)
      columns.push_back({CycleDayLabels.substr(day, 1), width, Align::Right, block.title});
  }
  Report band(description, std::move(columns));
  band.together([&] {
    for (int period = 1; period <= LastPeriodNumber; ++period) {
      std::vector<ReportCell> cells;
      for (const FreeStudents& block : blocks) {
        cells.push_back({std::to_string(period), Bold});
        for (int day = 0; day < CycleDayCount; ++day) cells.push_back({std::to_string(block.counts[period][day])});
      }
      band.addCells(std::move(cells));
    }
  });
  return band;
}

void StudyHallAnalysis(const StudentRun& run, const StudyOptions& options) {
  std::vector<FreeStudents> grades;
  for (int grade = FirstStudyGrade; grade <= LastGrade; ++grade) grades.push_back({Fmt("Grade %d", grade)});
  FreeStudents totals{"Totals"};
  for (const RunStudent& student : members(run, FirstStudyGrade)) {
    const Occupancy occupancy = occupancyOf(student);
    grades[student.summary->Grade - FirstStudyGrade].add(occupancy, options.term());
    totals.add(occupancy, options.term());
  }
  const ReportDescription description{.name = "Study Hall Analysis",
                                      .titles = {"Study hall analysis          " + options.termText(),
                                                 "Includes students unregistered and those with conflicts."}};
  const std::size_t abreast = CycleDayCount > 6 ? 2 : 3;
  Report report = sideBySide(std::span(grades).first(abreast), description);
  for (std::size_t first = abreast; first < grades.size(); first += abreast)
    report.append(sideBySide(std::span(grades).subspan(first, std::min(abreast, grades.size() - first)), description));
  report.append(sideBySide({&totals, 1}, description));
  report.preview();
}

struct StudyRow {
  int number;
  const StudentSummaryRecord& student;
  std::uint16_t days;
};

std::vector<ListColumn<StudyRow>> studyColumns() {
  using Row = const StudyRow&;
  std::vector<ListColumn<StudyRow>> columns{
      {"", 5, Align::Right, [](Row row) { return std::to_string(row.number); }},
      {"Student", 28, Align::Left, [](Row row) { return FormatStudentName_LastFirst(row.student); }},
      {"Stu #", 9, Align::Right, [](Row row) { return std::to_string(row.student.StudentID); }},
      {"Grade", 6, Align::Right, [](Row row) { return GradeCodeText(row.student.Grade); }}};
  for (int day = 0; day < CycleDayCount; ++day)
    columns.push_back({"", day == 0 ? 4 : 1, Align::Right,
                       [day](Row row) { return row.days >> day & 1 ? CycleDayLabels.substr(day, 1) : ""; }, "Days"});
  return columns;
}

void PrintStudyLists(const StudentRun& run, const StudyOptions& options) {
  std::map<std::pair<int, int>, std::vector<StudyRow>> lists;  // by period and room
  for (const RunStudent& student : members(run, options.fromGrade, options.toGrade)) {
    const Occupancy occupancy = occupancyOf(student);
    for (int period = std::max(options.fromPeriod, 1); period <= options.toPeriod; ++period)
      for (const auto& [room, days] : studyDaysByRoom(occupancy, student.summary->Grade, options.term(), period)) {
        std::vector<StudyRow>& rows = lists[{period, room}];
        rows.push_back({static_cast<int>(rows.size()) + 1, *student.summary, days});
      }
  }
  TableReport<StudyRow> report(studyColumns(),
                               {.name = "Study Lists", .none = "Nobody in these grades is free in these periods."});
  for (const auto& [where, rows] : lists) {
    report.newPage({Fmt("Study List%15sPeriod %d        %s%15s%s", "", where.first, studyRoomName(where.second).c_str(),
                        "", options.termText().c_str())});
    report.add(rows);
  }
  const BeforePrinting question([](int pages) {
    return pages <= PagesWithoutQuestion ||
           Alert_Question(Alert::PrintStudyLists, {std::to_string(pages)}) == Answer::Yes;
  });
  report.preview();
}
}  // namespace
}  // namespace scheduling

void StudyAnalysisCommand() {
  using namespace scheduling;
  StudyOptions options;
  if (!MayRead(Right::Schedules) || !askFor(128, {}, options) || !LoadForCourseReport()) return;
  if (const auto run = StudentRun::load(Rows::Schedules)) StudyHallAnalysis(*run, options);
}

void StudyListsCommand() {
  using namespace scheduling;
  if (!MayRead(Right::Schedules)) return;
  StudyOptions options;
  if (!askFor(129,
              {fromGrade(), Field_Number(1103, &GradeRange::toGrade, 0, LastGrade),
               Field_Number(1102, &StudyOptions::fromPeriod, 0, LastPeriodNumber),
               Field_Number(1104, &StudyOptions::toPeriod, 0, LastPeriodNumber)},
              options) ||
      !ReadStudyData() || !LoadForCourseReport())
    return;
  if (const auto run = StudentRun::load(Rows::Schedules)) PrintStudyLists(*run, options);
}
