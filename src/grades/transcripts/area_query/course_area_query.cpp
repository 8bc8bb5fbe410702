#include "grades/transcripts/area_query/course_area_query.h"

#include <algorithm>
#include <cmath>

#include "grades/transcripts/transcript_courses.h"
#include "grades/transcripts/transcript_rows.h"
#include "platform/ask_options.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/codes/state_course_codes.h"
#include "session/login.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/runs/student_selection.h"
#include "students/student_values.h"

namespace {
constexpr int areaMenu = 6600;
constexpr IntRange HighSchoolGrades{9, 12};

struct Query {
  std::string cutoff = "4.0";  // anything but a number counts as 0
  int area = 1;
  bool detail = true;
  bool operator==(const Query&) const = default;
};
Query askedLast;

bool CourseAreaQueryDialog(Query& query) {
  const DlgScope dialog(347);
  return Dlg_AskOptions<Query>(dialog,
                               {Field_Text(1101, &Query::cutoff, 12), Field_Popup(2701, areaMenu, &Query::area),
                                Field_Check(1001, &Query::detail)},
                               query);
}

bool isPending(const TranscriptTables& tables, const TranscriptLine& line) {
  return lineCourse(tables, line) && lineGradeText(tables, line) == "  ";
}
double earnedOrPending(const TranscriptTables& tables, const TranscriptLine& line) {
  return isPending(tables, line) ? courseCredit(*lineCourse(tables, line)) : lineCredit(tables, line);
}
int areaOf(const TranscriptTables& tables, const TranscriptLine& line) {
  const TranscriptCourse* course = lineCourse(tables, line);
  return course ? course->CourseArea : 0;
}

std::string missingAreasText(int year) {
  const std::string missing =
      "Some courses from the " + TranscriptYearText(year) + " year do not have a course area assigned to them.  ";
  if (year < FirstScedYear)
    return missing + "Please use Grades - Transcripts - Edit Transcript Courses to assign course areas.";
  return missing + "Course areas can be assigned only in years before " + TranscriptYearText(FirstScedYear) +
         ".  Later courses have no area.  The Credit Check reports add up their credits by subject area.";
}

class AreaReport {
 public:
  AreaReport(const Query& query, const TranscriptTables& tables)
      : query_(query), tables_(tables), report_(description(), columns()) {}

  void consider(const StudentSummaryRecord& student, std::vector<TranscriptLine> lines) {
    std::erase_if(lines, [](const TranscriptLine& line) { return !InRanges({&HighSchoolGrades, 1}, line.GradeLevel); });
    double total = 0;
    for (const TranscriptLine& line : lines) {
      openYearSeen_ |= line.Year == OpenTranscriptYear();
      if (areaOf(tables_, line) == 0 && (!yearWithoutArea_ || line.Year < yearWithoutArea_))
        yearWithoutArea_ = line.Year;
      if (areaOf(tables_, line) == query_.area) total += earnedOrPending(tables_, line);
    }
    if (std::llround(total * 1000) >= Num_FromDecimal(query_.cutoff, 3, true).value_or(0)) add(student, total, lines);
  }

  void show() {
    if (!openYearSeen_)
      WarningBox(
          "No transcript records detected for the current school year.  Please use Grades - Transcripts - Bring XX-XX "
          "Up To Date.");
    if (yearWithoutArea_) WarningBox(missingAreasText(yearWithoutArea_));
    if (count_ > 0) {
      report_.rule(ReportRule::Black);
      report_.line(Fmt("%d Total Student(s)", count_));
    }
    report_.preview();
  }

 private:
  ReportDescription description() const {
    const std::string area = Popup_Menu(areaMenu).items.at(static_cast<std::size_t>(query_.area - 1));
    return {.name = "Course Area Query",
            .titles = {{{"Credit Cutoff: " + query_.cutoff}, {"Course Area: " + area, 28}}},
            .none = "No student has that many credits in this course area."};
  }

  std::vector<TableText::Column> columns() const {
    std::vector<TableText::Column> all{
        {"Grade", 5, Align::Right}, {"Student", 26, Align::Left}, {"Total Credits", 11, Align::Right}};
    if (query_.detail)
      all.insert(all.end(), {{"Year", 8, Align::Right},
                             {"Course", 18, Align::Left},
                             {"Grade", 5, Align::Right},
                             {"Credits", 7, Align::Right},
                             {"", 8, Align::Left}});
    return all;
  }

  // The detail lists the courses of every area. Its first line also shows the student.
  void add(const StudentSummaryRecord& student, double total, std::span<const TranscriptLine> lines) {
    ++count_;
    std::vector<ReportCell> head{
        {GradeCodeText(student.Grade)}, {FormatStudentName_LastFirst(student)}, {CreditText(total)}};
    bool listed = false;
    for (const TranscriptLine& line : query_.detail ? lines : lines.first(0)) {
      const bool pending = isPending(tables_, line);
      if (!pending && lineCredit(tables_, line) <= 0) continue;
      std::vector<ReportCell> cells = listed ? std::vector<ReportCell>(head.size()) : head;
      cells.insert(cells.end(), {{TranscriptYearText(line.Year)},
                                 {LineCourseName(tables_, line)},
                                 {std::to_string(line.GradeLevel)},
                                 {CreditText(earnedOrPending(tables_, line))},
                                 {pending ? "(pending)" : ""}});
      report_.addCells(std::move(cells));
      listed = true;
    }
    if (listed)
      report_.gap();
    else
      report_.addCells(std::move(head));
  }

  const Query& query_;
  const TranscriptTables& tables_;
  Report report_;
  int count_ = 0, yearWithoutArea_ = 0;  // the earliest: the likeliest to accept course areas
  bool openYearSeen_ = false;
};

void RunCourseAreaQuery(const Query& query) {
  const std::vector<int> students =
      SelectStudents({.by = PickBy::Grade, .from = HighSchoolGrades.low, .to = HighSchoolGrades.high, .members = false},
                     "There are no students in grades 9 to 12.");
  const auto tables = students.empty() ? std::nullopt : TranscriptTables::loadForStudents();
  if (!tables) return;
  AreaReport report(query, *tables);
  {
    Progress progress("Analyzing student transcript records...", static_cast<int>(students.size()), true);
    const auto transcripts = StudentTranscripts::loadRecords(*tables, students, LineOrder::Plain);
    if (!transcripts) return;
    for (int done = 0; const int recordNumber : students) {
      if (!progress.Set(done++)) return;
      report.consider(MemoryList[static_cast<std::size_t>(recordNumber)],
                      transcripts->of(StuRefNumOf(recordNumber)).lines);
    }
  }
  report.show();
}
}  // namespace

void CourseAreaQueryCommand() {
  if (!MayRead(Right::Grades)) return;
  if (!Login_IsOneSchool() && !TranscriptTables::loadForStudents()) return;  // told before any question is asked
  for (Query query = askedLast; CourseAreaQueryDialog(query);) {
    askedLast = query;
    RunCourseAreaQuery(query);
  }
}
